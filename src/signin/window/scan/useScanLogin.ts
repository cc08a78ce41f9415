import { useEffect, useState } from 'react'
import { notify } from '../../../components/ToastHost/notify'
import { signInDots } from '../../sign-in-dots'
import { useLoginDialogStore } from '../store/LoginStoreProvider'
import { QRCodeLoginManager, type ScanState } from './QRCodeLoginManager'

/** Keeps a code to scan while the window is shown. */
export function useScanLogin(isShown: boolean) {
  const afterLoginSuccess = useLoginDialogStore((store) => store.afterLoginSuccess)
  const [scan, setScan] = useState<ScanState>({ step: 'loading' })
  const [manager] = useState(() => new QRCodeLoginManager(follow))

  function follow(state: ScanState) {
    setScan(state)
    if (state.step === 'expired' && state.reason) notify('error', state.reason)
    if (state.step === 'signedIn') {
      signInDots.Point_LoginSuccess_Dot({ _log_type: '1' })
      afterLoginSuccess(state.data)
    }
  }

  useEffect(() => {
    if (!isShown) return
    manager.refreshCode()
    return () => manager.stopWaitingForLogin()
  }, [isShown, manager])

  return { scan, refreshCode: () => manager.refreshCode() }
}
