import { sortBy } from 'es-toolkit'
import type { VoiceUserInfo } from '../../voice/voice-connection'

const MOST_PEOPLE = 6
/** With more people the last two share a line. */
const MOST_ROWS = 5

export const nameOf = ({ channelNickname, nickname }: VoiceUserInfo) =>
  channelNickname || nickname || ''

/** The people in the room that the user is connected to: he first, then who spoke last. */
export function toConnectedPeople(
  users: readonly VoiceUserInfo[],
  me: Pick<VoiceUserInfo, 'uid' | 'isVoiceMuted' | 'isAudioMuted'>,
): VoiceUserInfo[] {
  const isMe = ({ uid }: VoiceUserInfo) => Number(uid) === Number(me.uid)
  const people = users.map((user) => (isMe(user) ? { ...user, ...me } : user))
  return sortBy(people, [
    (person) => !isMe(person),
    ({ lastVoiceUnMuteTime = 0 }) => -lastVoiceUnMuteTime,
  ])
}

/** One line each; where there are too many the last ones are counted. */
export function toPeopleRows(people: readonly VoiceUserInfo[], total = people.length) {
  const known = people.slice(0, MOST_PEOPLE)
  if (known.length <= MOST_ROWS) return { single: known, folded: [], more: 0 }
  const shown = MOST_ROWS - 1
  return { single: known.slice(0, shown), folded: known.slice(shown), more: total - shown }
}
