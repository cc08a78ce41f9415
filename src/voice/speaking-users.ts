import { useEffect, useState } from 'react'
import type { Speaker } from '#bridge/voice/voice-events'
import { LatestStream } from '../services/latest-stream'
import { selectLoginUserId } from '../signin/my-user-info'
import { getStore } from '../store/app-store'
import { SpeakStatus } from './voice-settings'
import { ZVRTC } from './zv-rtc'

type Speakers = Record<number, Speaker>

/** Who speaks now, by uid. It changes five times a second. */
export const allSpeakingUserStatus$ = new LatestStream<Speakers>()

const SILENCE_MS = 1000

export function followSpeakers(): void {
  const me = () => Number(selectLoginUserId(getStore().getState()))
  // The user's own voice is told by itself, and sooner.
  ZVRTC.subscribe('speaker-status', ({ status, volume }) => {
    const { [me()]: _, ...others } = allSpeakingUserStatus$.value ?? {}
    const own = { uid: me(), volume, receive_rtt: 0 }
    const isSpeaking = status === SpeakStatus.说话中
    allSpeakingUserStatus$.next(isSpeaking ? { ...others, [own.uid]: own } : others)
  })
  ZVRTC.subscribe('speaker-users', ({ remote_speaker_users_list: users }) => {
    const own = allSpeakingUserStatus$.value?.[me()]
    const others = users.filter(({ uid }) => uid !== me()).map((user) => [user.uid, user])
    allSpeakingUserStatus$.next({ ...Object.fromEntries(others), ...(own && { [own.uid]: own }) })
  })
}

/** Pauses between words are no silence, and change nothing. */
export function useIsSpeaking(uid: number | string): boolean {
  const [isSpeaking, setSpeaking] = useState(false)
  useEffect(() => {
    let silence: ReturnType<typeof setTimeout> | undefined
    const subscription = allSpeakingUserStatus$.subscribe((speakers) => {
      if (speakers[Number(uid)]) {
        clearTimeout(silence)
        silence = undefined
        setSpeaking(true)
      } else silence ??= setTimeout(() => setSpeaking(false), SILENCE_MS)
    })
    return () => {
      clearTimeout(silence)
      subscription.unsubscribe()
    }
  }, [uid])
  return isSpeaking
}
