import { useEffect, useRef, useState } from 'react'
import { useOnEscape } from '../../components/useOnEscape'
import { getSetting } from '../../services/settings'
import { useLoginStore } from '../../signin/my-user-info'
import { useAppDispatch } from '../../store/app-hooks'
import { useRetries } from '../../timing/useRetries'
import { titleBarSlice, useTitleBarState } from '../../window/title-bar'
import { readLetterMessage } from './letter-messages'
import styles from './PrivateLetters.module.css'

const { closeMsgIframe, hasToldReceiver, setUnReadNum } = titleBarSlice.actions

const address = new URL(`${getSetting('MSG_H5_URL')}/H5/chat/index?version=7.0.0`)

/** A user's private letters. Another user gets a page of his own. */
export function PrivateLetters() {
  const isSignedIn = useLoginStore('loginStatus') === 'success'
  const uid = useLoginStore('uid')
  return isSignedIn && <LetterPage key={uid} />
}

/** A page that loads but says nothing for so long isn't the letters but an error in their place. */
const LONGEST_SILENCE = 10_000

/** The platform's page for them. It stays loaded while it is out of view, and counts. */
function LetterPage() {
  const isShown = useTitleBarState('showMsgIframe')
  const receiver = useTitleBarState('letterReceiver')
  const token = useLoginStore('token')
  const dispatch = useAppDispatch()
  const frame = useRef<HTMLIFrameElement>(null)
  const [state, setState] = useState<'silent' | 'speaking' | 'failed'>('silent')
  const [attempt, setAttempt] = useState(0)

  useEffect(() => {
    const receive = (event: MessageEvent) => {
      const page = frame.current?.contentWindow
      if (!page || event.source !== page || event.origin !== address.origin) return
      setState('speaking')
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

  useEffect(() => {
    if (state !== 'speaking' || !receiver) return
    const message = { type: 'showChatDetail', data: { uid: receiver } }
    frame.current?.contentWindow?.postMessage(message, address.origin)
    dispatch(hasToldReceiver())
  }, [state, receiver, dispatch])

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt has its own time
  useEffect(() => {
    if (state !== 'silent') return
    const patience = navigator.onLine ? LONGEST_SILENCE : 0
    const timer = setTimeout(() => setState('failed'), patience)
    return () => clearTimeout(timer)
  }, [state, attempt])
  useEffect(() => {
    // Or the hidden page would go on taking the keys.
    if (!isShown) frame.current?.blur()
  }, [isShown])
  useOnEscape(() => dispatch(closeMsgIframe()), isShown)
  useRetries(state === 'failed', () => {
    setState('silent')
    setAttempt((count) => count + 1)
  })

  return (
    <>
      <iframe
        // A new frame for each attempt: another address in the old one would be a step to go back.
        key={attempt}
        ref={frame}
        id="private-letter"
        title="私信"
        src={address.href}
        className={styles.letters}
        data-is-shown={isShown}
        // Hidden, it must not take the focus.
        inert={!isShown}
      />
      {state !== 'speaking' && (
        <p className={`${styles.letters} ${styles.notice}`} data-is-shown={isShown}>
          {state === 'failed' ? '网络异常，请稍后再试' : '加载中...'}
        </p>
      )}
    </>
  )
}
