import { isEqual, omit } from 'es-toolkit'
import { useEffect, useEffectEvent, useState } from 'react'
import { selectIsMuted, useMyFirstChannelInfoByID } from '../../channels/me/my-user-data'
import { PermissionServices } from '../../channels/me/permission-services'
import { getSingleInstance } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import { EditorServices, type OwnMessageNews } from '../editor-services'
import type { Room } from './send-message'
import {
  isSpeakState,
  type Refusal,
  SpeakState,
  type Standing,
  slowModeEnd,
  speakStateOf,
} from './speak-state'
import { useCountdown } from './useCountdown'

/** Whether the user may write in the open room, and how many milliseconds he still has to wait. */
export function useSpeakState({ firstChannelId, secondChannelId }: Room) {
  const standing = useStanding(firstChannelId)
  const [refusal, setRefusal] = useState<Refusal>()
  const waiting = useCountdown(slowModeEnd(standing))
  const speakState = speakStateOf(standing, refusal, Date.now())

  const hearAnswer = useEffectEvent(({ selfMessage, ...answered }: OwnMessageNews) => {
    const { status, errorCode: code = 0 } = selfMessage
    const isRefusal = status === 'fail' && answered.secondChannelId === secondChannelId
    if (!isRefusal || !isSpeakState(code)) return
    setRefusal({ code, standing })
    // The server counts another time than the bar did.
    if (code === SpeakState.SLOW_MODE) {
      getSingleInstance(PermissionServices).setLv2PermissionData(secondChannelId, true)
    }
  })
  useEffect(() => {
    const answers = getSingleInstance(EditorServices)
      .getSubscribe()
      .subscribe((news) => hearAnswer(news))
    return () => answers.unsubscribe()
  }, [])
  return { speakState, waiting, forgetRefusal: () => setRefusal(undefined) }
}

/** Changes only when something new is known: while a room loads, and without an answer, it stays. */
function useStanding(firstChannelId: number): Standing {
  const { loading, isAnswered, answers, slowSpeedMode, slowSpeedLimitTime } = useAppSelector(
    ({ editorStore }) => editorStore,
  )
  const maySpeak = useAppSelector(
    ({ permissionReducer }) => permissionReducer.lv2ChannelPermissionData.chatSpeak,
  )
  const channel = useMyFirstChannelInfoByID(firstChannelId)
  const isMuted = useAppSelector((state) => selectIsMuted(state, firstChannelId))
  const isInside = Boolean(channel?.inside)

  const [standing, setStanding] = useState<Standing & { answers: number }>({
    isInside,
    maySpeak: true,
    isMuted,
    slowSpeedMode: 0,
    slowSpeedLimitTime: 0,
    since: Date.now(),
    answers: -1,
  })
  const isKnown = !loading && isAnswered
  const news = isKnown
    ? { isInside, maySpeak, isMuted, slowSpeedMode, slowSpeedLimitTime, answers }
    : { ...omit(standing, ['since']), isMuted }
  if (isEqual(news, omit(standing, ['since']))) return standing
  const next = { ...news, since: Date.now() }
  setStanding(next)
  return next
}
