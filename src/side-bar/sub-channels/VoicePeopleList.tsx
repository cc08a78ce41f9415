import { shallowEqual } from 'react-redux'
import { selectSubChannelInfoById } from '../../channels/rooms/sub-channels'
import { Icon } from '../../components/Icon/Icon'
import { Image } from '../../components/Image/Image'
import { memberClicks } from '../../members/member-clicks'
import { selectLoginUserId } from '../../signin/my-user-info'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { useIsSpeaking } from '../../voice/speaking-users'
import {
  selectAllConnectUsers,
  selectVoiceChannelControl,
  type VoiceUserInfo,
} from '../../voice/voice-connection'
import { VoiceMode } from '../../voice/voice-settings'
import styles from './VoicePeopleList.module.css'
import { nameOf, toConnectedPeople, toPeopleRows } from './voice-people'

const isConnectedTo = (state: RootState, sid: number) => {
  const { secondChannelID, connectStatus } = selectVoiceChannelControl(state)
  return connectStatus === 'connected' && secondChannelID === sid
}

function selectPeople(state: RootState, sid: number): VoiceUserInfo[] {
  if (!isConnectedTo(state, sid)) return selectSubChannelInfoById(state, sid)?.topPeopleList ?? []
  const { canOnWheat, voiceMode } = selectVoiceChannelControl(state)
  const { loundnessInStatus, loundnessOutStatus } = state.common.sound
  return toConnectedPeople(selectAllConnectUsers(state), {
    uid: selectLoginUserId(state),
    isVoiceMuted: (!canOnWheat && voiceMode === VoiceMode.team) || !loundnessInStatus,
    isAudioMuted: !loundnessOutStatus,
  })
}

export function VoicePeopleList({ sid }: { sid: number }) {
  const isConnected = useAppSelector((state) => isConnectedTo(state, sid))
  const people = useAppSelector((state) => selectPeople(state, sid), shallowEqual)
  const total = useAppSelector((state) => selectSubChannelInfoById(state, sid)?.onlinePeopleNum)
  if (people.length === 0) return null
  const { single, folded, more } = toPeopleRows(people, total ?? people.length)
  const [first, second] = folded
  return (
    <ul className={styles.people}>
      {single.map((person) =>
        isConnected ? (
          <VoiceUserItem key={person.uid} person={person} />
        ) : (
          <li key={person.uid} className={styles.person}>
            <Image src={person.headUrl} className={styles.avatar} />
            <span className={styles.name}>{nameOf(person)}</span>
          </li>
        ),
      )}
      {first && second && (
        <li className={styles.person}>
          <Image src={first.headUrl} className={styles.avatar} />
          <Image src={second.headUrl} className={`${styles.avatar} ${styles.behind}`} />
          <span className={styles.name}>{nameOf(first)}</span>
          <span className={styles.more}>等{more}人</span>
        </li>
      )}
    </ul>
  )
}

/** Somebody who can hear the user. */
function VoiceUserItem({ person }: { person: VoiceUserInfo }) {
  const isSpeaking = useIsSpeaking(person.uid)
  const { hashid, headUrl, isAudioMuted, isVoiceMuted } = person
  return (
    <li
      className={styles.person}
      data-speaking={isSpeaking && !isVoiceMuted}
      {...(hashid && { onContextMenu: memberClicks(hashid).onContextMenu })}
    >
      <Image src={headUrl} className={styles.avatar} />
      <span className={styles.name}>{nameOf(person)}</span>
      {isAudioMuted && <Icon type="sound-mute" size={14} />}
      <Icon type={isVoiceMuted ? 'mic-mute' : 'mic'} size={14} />
    </li>
  )
}
