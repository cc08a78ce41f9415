/*
 * Runs the scan sign-in for a component: each state that the generator yields becomes the hook's
 * state, and sign-in data goes on to the login store. One LatestLoad per component decides whether
 * a run still counts, so hiding the window ends the current one.
 */
import { useCallback, useEffect, useState } from 'react'
import { toast } from 'react-toastify/unstyled'
import { PcPointServices } from '../../../../analytics/pc-point-services'
import { LatestLoad } from '../../../../services/latest-load'
import { useLoginDialogStore } from '../store/LoginStoreProvider'
import { type ScanState, scanLogin } from './scan-login'

/** Keeps a code to scan while the window is shown. */
export function useScanLogin(isShown: boolean) {
  const afterLoginSuccess = useLoginDialogStore((store) => store.afterLoginSuccess)
  const [scan, setScan] = useState<ScanState>({ step: 'loading' })
  const [codes] = useState(() => new LatestLoad())

  const refreshCode = useCallback(async () => {
    const isWanted = codes.start()
    for await (const state of scanLogin()) {
      // Returning from for await also finishes the generator, which stops its polling. That
      // happens at its next yield, not at once.
      if (!isWanted()) return
      setScan(state)
      if (state.step === 'expired' && state.reason) toast.error(state.reason)
      if (state.step === 'signedIn') {
        PcPointServices.Point_LoginSuccess_Dot({ _log_type: '1' })
        afterLoginSuccess(state.data)
      }
    }
  }, [codes, afterLoginSuccess])

  useEffect(() => {
    if (!isShown) return
    refreshCode()
    return () => codes.end()
  }, [isShown, refreshCode, codes])

  return { scan, refreshCode }
}
