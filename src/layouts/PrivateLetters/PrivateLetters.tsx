import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { getSetting } from '../../constants/settings'
import { useAppDispatch } from '../../state/app-hooks'
import { titleBarSlice, useTitleBarState } from '../../state/common/title-bar'
import { useLoginStore } from '../../state/user/my-user-info'
import { useRetries } from '../../timing/useRetries'
import { readLetterMessage } from './letter-messages'
import styles from './PrivateLetters.module.css'

const { closeMsgIframe, setUnReadNum } = titleBarSlice.actions

const address = new URL(`${getSetting('MSG_H5_URL')}/H5/chat/index?version=7.0.0`)

/** A user's private letters. Another user gets a page of his own. */
export function PrivateLetters() {
  const isSignedIn = useLoginStore('loginStatus') === 'success'
  const uid = useLoginStore('uid')
  return isSignedIn && <LetterPage key={uid} />
}

/** The platform's page for them. It stays loaded while it is out of view, and counts. */
function LetterPage() {
  const isShown = useTitleBarState('showMsgIframe')
  const token = useLoginStore('token')
  const dispatch = useAppDispatch()
  const frame = useRef<HTMLIFrameElement>(null)
  const hasSpoken = useRef(false)
  const [hasFailed, setFailed] = useState(false)

  useEffect(() => {
    const receive = (event: MessageEvent) => {
      const page = frame.current?.contentWindow
      if (!page || event.source !== page || event.origin !== address.origin) return
      hasSpoken.current = true
      setFailed(false)
      const message = readLetterMessage(event.data)
      if (message?.type === 'closeLetter') dispatch(closeMsgIframe())
      if (message?.type === 'sendToclientLeft') dispatch(setUnReadNum(message.data.num))
      if (message?.type === 'initLetter' && token) {
        page.postMessage({ type: 'getToken', channelToken: token }, address.origin)
      }
    }
    window.addEventListener('message', receive)
    return () => window.removeEventListener('message', receive)
  }, [token, dispatch])

  // There may have been no network when the page was asked for.
  function loadAgain() {
    if (frame.current) frame.current.src = address.href
  }
  useRetries(hasFailed, loadAgain)
  const onShown = useEffectEvent(() => hasFailed && loadAgain())
  useEffect(() => {
    if (isShown) onShown()
  }, [isShown])

  return (
    <iframe
      ref={frame}
      id="private-letter"
      title="私信"
      src={address.href}
      className={styles.letters}
      data-is-shown={isShown}
      // Hidden, it must not take the focus.
      inert={!isShown}
      onLoad={() => setFailed(!hasSpoken.current)}
    />
  )
}
