import { useEffect, useEffectEvent, useRef } from 'react'
import { LoginEvents } from '#common/channels/sign-in'
import { useAppDispatch } from '../state/app-hooks'
import { myUserInfoSlice, useLoginStore } from '../state/user/my-user-info'

/** Keeps the page's sign-in state in step with the host's record. */
export function useLoginStateSync() {
  const dispatch = useAppDispatch()
  useEffect(
    () =>
      hostChannel.on(LoginEvents.ON_LOGIN_INFO_CHANGE, (_event, record) =>
        dispatch(myUserInfoSlice.actions.updateLoginState(record)),
      ),
    [dispatch],
  )
}

/**
 * Calls back when the user signs out or his token disappears.
 * @planned
 */
export function useOnLogout(callback: () => void) {
  const token = useLoginStore('token')
  const wasSignedIn = useRef(Boolean(token))
  const onLogout = useEffectEvent(callback)
  useEffect(() => {
    if (wasSignedIn.current && !token) onLogout()
    wasSignedIn.current = Boolean(token)
  }, [token])
}
