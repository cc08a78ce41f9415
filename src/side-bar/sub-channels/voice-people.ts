import { sortBy } from 'es-toolkit'

export interface VoicePerson {
  uid: number | string
  headUrl?: string
  nickname?: string
  channelNickname?: string
  isVoiceMuted?: boolean
  isAudioMuted?: boolean
  lastVoiceUnMuteTime?: number
}

const MOST_PEOPLE = 6
/** With more people the last two share a line. */
const MOST_ROWS = 5

export const nameOf = ({ channelNickname, nickname }: VoicePerson) =>
  channelNickname || nickname || ''

/** The people in the room that the user is connected to: he first, then who spoke last. */
export function toConnectedPeople(
  users: readonly VoicePerson[],
  me: Pick<VoicePerson, 'uid' | 'isVoiceMuted' | 'isAudioMuted'>,
): VoicePerson[] {
  const isMe = ({ uid }: VoicePerson) => Number(uid) === Number(me.uid)
  const people = users.map((user) => (isMe(user) ? { ...user, ...me } : user))
  return sortBy(people, [
    (person) => !isMe(person),
    ({ lastVoiceUnMuteTime = 0 }) => -lastVoiceUnMuteTime,
  ])
}

/** One line each; where there are too many the last ones are counted. */
export function toPeopleRows(people: readonly VoicePerson[], total = people.length) {
  const known = people.slice(0, MOST_PEOPLE)
  if (known.length <= MOST_ROWS) return { single: known, folded: [], more: 0 }
  const shown = MOST_ROWS - 1
  return { single: known.slice(0, shown), folded: known.slice(shown), more: total - shown }
}
