/** What the user asked for, and what the service still owes an answer to. */
export interface VoiceMute {
  in_mute: boolean
  /** The next mute is sent although he is muted: so the first, and one after a mute that failed. */
  is_first_mute: boolean
  wait_unmute_res: boolean
  have_more_unmute_request: boolean
  recv_first_unmute_voice: boolean
}

export const newVoiceMute = (): VoiceMute => ({
  in_mute: true,
  is_first_mute: true,
  wait_unmute_res: false,
  have_more_unmute_request: false,
  recv_first_unmute_voice: false,
})

/** Tells whether to send a request. */
export function askForMute(mute: VoiceMute): boolean {
  if (mute.in_mute && !mute.is_first_mute) return false
  mute.in_mute = true
  mute.is_first_mute = false
  mute.have_more_unmute_request = false
  return true
}

/** After a mute that failed the others still hear him. */
export function muteAnswered(mute: VoiceMute, isDone: boolean): void {
  if (!isDone) mute.is_first_mute = true
}

/** Tells whether to send a request. While one waits, all others become a single later one. */
export function askForUnmute(mute: VoiceMute): boolean {
  mute.recv_first_unmute_voice = true
  mute.in_mute = false
  if (mute.wait_unmute_res) {
    mute.have_more_unmute_request = true
    return false
  }
  mute.wait_unmute_res = true
  return true
}

/** Tells whether the answer still counts, and whether he asked again meanwhile. */
export function unmuteAnswered(mute: VoiceMute): { counts: boolean; asksAgain: boolean } {
  const asksAgain = mute.have_more_unmute_request
  mute.wait_unmute_res = false
  mute.have_more_unmute_request = false
  return { counts: !mute.in_mute, asksAgain }
}
