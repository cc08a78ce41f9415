import type { Speaker } from './volumes'

/** Who speaks, by the newest notice, and how fresh that is. */
export interface SpeakerList {
  remote_speaker_users_list: Speaker[]
  recv_speaker_users: boolean
  recv_no_speaker_users_count: number
}

/** A list is told this often once no newer one comes. */
const REPEATS = 2

export const newSpeakerList = (): SpeakerList => ({
  remote_speaker_users_list: [],
  recv_speaker_users: false,
  recv_no_speaker_users_count: 0,
})

/** Whom to name now, each time that the speakers are told. */
export function currentSpeakers(list: SpeakerList): Speaker[] {
  const isNew = list.recv_speaker_users
  list.recv_speaker_users = false
  list.recv_no_speaker_users_count = isNew ? 0 : list.recv_no_speaker_users_count + 1
  return list.recv_no_speaker_users_count > REPEATS ? [] : list.remote_speaker_users_list
}
