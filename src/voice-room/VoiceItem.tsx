import { memo } from 'react'
import { toShowInfo } from '../channels/me/membership'
import { useCurrentVisitChannelID } from '../channels/visit/current-visit'
import { Avatar } from '../components/Avatar/Avatar'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { Image } from '../components/Image/Image'
import { memberClicks } from '../members/member-clicks'
import { LoundnessIn } from '../voice/controls/LoundnessIn'
import { LoundnessOut } from '../voice/controls/LoundnessOut'
import { useIsSpeaking } from '../voice/speaking-users'
import { useUserVolume } from '../voice/user-volumes'
import type { VoiceMember } from '../voice/voice-room'
import { PlaceType } from '../voice/voice-settings'
import styles from './stage.module.css'

/** By the kind of the highest identity group. */
const ROLES: Record<number, string> = { 1: '频道主', 2: '管理员', 3: '子频道管理员', 9: '房主' }

interface VoiceItemProps {
  member: VoiceMember | undefined
  isSelf: boolean
}

/** Somebody on the stage. */
export const VoiceItem = memo(function VoiceItem({ member, isSelf }: VoiceItemProps) {
  const isJoinedVoiceChannel = useCurrentVisitChannelID('isJoinedVoiceChannel')
  const isHeard = useIsSpeaking(member?.uid ?? 0)
  const [volume, setVolume] = useUserVolume(member?.uid)
  if (!member || Number(member.uid) <= 0) return <li className={styles.card} />
  const { hashid = '', nickname, channelNickname, themeColor, identityGroupType = 0 } = member
  const name = channelNickname || nickname
  // Whoever closes his microphone sees at once that nobody hears him.
  const isSpeaking = isHeard && (!isSelf || member.voiceStatus === 1)
  const { showAvatar } = toShowInfo({ ...member, hashUid: hashid, uid: Number(member.uid) })
  const role = ROLES[identityGroupType]
  const clicks = memberClicks(hashid, { left: 85, top: 0 })
  return (
    <li className={styles.card} data-speaking={isSpeaking} aria-label={name}>
      <div className={styles.backdrop}>{member.avatar && <Image src={member.avatar} alt="" />}</div>
      {role && (
        <span
          className={styles.role}
          data-role={identityGroupType}
          style={
            themeColor
              ? { backgroundColor: themeColor, color: `contrast-color(${themeColor})` }
              : undefined
          }
        >
          {role}
        </span>
      )}
      {isJoinedVoiceChannel && (
        <IconButton
          label="更多"
          className={styles.more ?? ''}
          onClick={memberClicks(hashid, { left: 100, top: -20 }).onContextMenu}
        >
          <Icon type="more" size={18} />
        </IconButton>
      )}
      <button type="button" className={styles.person} {...clicks}>
        <Avatar size={60} src={showAvatar} className={styles.picture ?? ''} />
        <span className={styles.name} data-self={isSelf}>
          {name}
        </span>
      </button>
      {volume === 0 && (
        <button
          type="button"
          className={styles.silenced}
          data-hint="恢复接收TA的声音"
          onClick={() => setVolume(100)}
        >
          <Icon type="sound-mute" size={14} />
          不听TA说话
        </button>
      )}
      <div className={styles.switches}>
        {isSelf ? (
          <>
            <LoundnessIn place={PlaceType.卡片} />
            <LoundnessOut place={PlaceType.卡片} />
          </>
        ) : (
          <Switches member={member} isSpeaking={isSpeaking} />
        )}
      </div>
    </li>
  )
})

function Switches({ member, isSpeaking }: { member: VoiceMember; isSpeaking: boolean }) {
  const isOpen = isSpeaking || member.voiceStatus === 1
  const state = isSpeaking ? '说话中' : isOpen ? '开麦中' : '闭麦中'
  return (
    <>
      <span role="img" aria-label={state} data-hint={state} data-hint-placement="top">
        <Icon type={isOpen ? 'mic' : 'mic-mute'} size={18} />
      </span>
      {member.isMute === 1 && (
        <span role="img" aria-label="静音中" data-hint="静音中" data-hint-placement="top">
          <Icon type="sound-mute" size={18} />
        </span>
      )}
    </>
  )
}
