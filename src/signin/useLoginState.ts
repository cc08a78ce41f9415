import { useEffect, useEffectEvent, useRef } from 'react'
import { LoginEvents } from '#common/ipc/sign-in'
import { getStore } from '../store/app-store'
import { myUserInfoSlice, useLoginStore } from './my-user-info'

/**
 * Keeps the page's sign-in state in step with the host's record. It must listen before the first
 * route has loaded: the host tells of each change once.
 */
export function useLoginStateSync() {
  useEffect(
    () =>
      hostChannel.on(LoginEvents.ON_LOGIN_INFO_CHANGE, (_event, record) =>
        getStore().dispatch(myUserInfoSlice.actions.updateLoginState(record)),
      ),
    [],
  )
}

/** Calls back when the user signs out, his token disappears or another signs in over him. */
export function useOnLogout(callback: () => void) {
  const uid = String(useLoginStore('uid'))
  const user = useLoginStore('token') ? uid : ''
  const last = useRef(user)
  const onLogout = useEffectEvent(callback)
  useEffect(() => {
    if (last.current && last.current !== user) onLogout()
    last.current = user
  }, [user])
}
