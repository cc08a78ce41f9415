import { useEffect, useRef, useState } from 'react'
import * as v from 'valibot'
import { useOnEscape } from '../../components/useOnEscape'
import { getSetting } from '../../services/settings'
import { useLoginStore } from '../../signin/my-user-info'
import { useAppDispatch } from '../../store/app-hooks'
import { useRetries } from '../../timing/useRetries'
import { titleBarSlice, useTitleBarState } from '../../window/title-bar'
import { useFramedPage } from '../../window/useFramedPage'
import styles from './PrivateLetters.module.css'

const { closeMsgIframe, hasToldReceiver, setUnReadNum } = titleBarSlice.actions

const address = `${getSetting('MSG_H5_URL')}/H5/chat/index?version=7.0.0`

const LetterMessage = v.variant('type', [
  v.object({ type: v.literal('closeLetter') }),
  v.object({ type: v.literal('initLetter') }),
  v.object({
    type: v.literal('sendToclientLeft'),
    data: v.object({ num: v.pipe(v.number(), v.integer(), v.minValue(0)) }),
  }),
])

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
  const [state, setState] = useState<'silent' | 'speaking' | 'failed'>('silent')
  const [attempt, setAttempt] = useState(0)

  const frame = useRef<HTMLIFrameElement>(null)
  const tell = useFramedPage(frame, address, LetterMessage, (message) => {
    setState('speaking')
    if (message.type === 'closeLetter') dispatch(closeMsgIframe())
    if (message.type === 'sendToclientLeft') dispatch(setUnReadNum(message.data.num))
    if (message.type === 'initLetter' && token) tell({ type: 'getToken', channelToken: token })
  })

  useEffect(() => {
    if (state !== 'speaking' || !receiver) return
    tell({ type: 'showChatDetail', data: { uid: receiver } })
    dispatch(hasToldReceiver())
  }, [state, receiver, tell, dispatch])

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
        src={address}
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
