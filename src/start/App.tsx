import { useEffect, useState } from 'react'
import { Provider } from 'react-redux'
import { RouterProvider } from 'react-router'
import { ToastHost } from '../components/ToastHost/ToastHost'
import { TooltipHost } from '../components/Tooltip/TooltipHost'
import { router } from '../routes/router'
import { useLoginStateSync } from '../signin/useLoginState'
import { startedPage } from '../store/started-page'
import type { AppStore } from './create-store'
import { PcClientSignIn } from './PcClientSignIn'
import { Welcome } from './Welcome'

export function App({ store }: { store: AppStore }) {
  const [isReady, setReady] = useState(false)
  useLoginStateSync()
  useEffect(() => {
    startedPage.then(() => setReady(true))
  }, [])

  // As transitions, the router's changes would be drawn some frames after those of the store.
  return (
    <>
      <Provider store={store}>
        {isReady ? <RouterProvider router={router} useTransitions={false} /> : <Welcome />}
      </Provider>
      <PcClientSignIn />
      <ToastHost />
      <TooltipHost />
    </>
  )
}
