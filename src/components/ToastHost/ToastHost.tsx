import { cssTransition, ToastContainer } from 'react-toastify/unstyled'
import './ToastHost.css'

const slide = cssTransition({ enter: 'toasts-in', exit: 'toasts-out', collapse: false })

/** Shows what `toast` of react-toastify is given anywhere in the page. */
export function ToastHost() {
  return (
    <ToastContainer
      position="top-center"
      autoClose={2000}
      closeButton={false}
      hideProgressBar
      pauseOnFocusLoss={false}
      theme="dark"
      aria-label="通知"
      transition={slide}
    />
  )
}
