import { CommonIframeWrapper } from '../activities/CommonIframeWrapper'
import { ExitChannelConfirm } from '../management/ExitChannelConfirm'

/** Every dialog of the main window. Each stays hidden until its event arrives on the dialog bus. */
export default function Dialogs() {
  return (
    <>
      <ExitChannelConfirm />
      <CommonIframeWrapper />
    </>
  )
}
