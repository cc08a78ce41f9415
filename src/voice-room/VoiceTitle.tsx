import { dot } from '../analytics/dots'
import { change } from '../channels/channel-api'
import { CommonServices } from '../channels/common-services'
import { useCheckIsLv1Inside } from '../channels/me/membership'
import { showRoomSettings } from '../channels/rooms/room-dialogs'
import { useSecondChannelInfoByID } from '../channels/rooms/sub-channels'
import { useCurrentVisitChannelID } from '../channels/visit/current-visit'
import { placeNow } from '../channels/visit/place'
import { roomDots } from '../chat/room-dots'
import { ask } from '../components/ConfirmDialog/modal-confirm'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { useService } from '../services/service-look-up'
import { useAppDispatch, useAppSelector } from '../store/app-hooks'
import { voiceCornerMenuSlice } from '../voice/voice-corner-menu'
import {
  VoiceMode,
  VoiceModeConfirmTipsList,
  VoiceModeList,
  VoiceModeTipsList,
} from '../voice/voice-settings'
import { HoverMenu } from './HoverMenu'
import { menuItemMuteAll, meuteAllTypes } from './mute-all'
import styles from './voice-room.module.css'

/** Which room it is, how one speaks there and how many are in it. */
export function VoiceTitle() {
  const { firstChannelId, secondChannelId } = useCurrentVisitChannelID()
  const room = useSecondChannelInfoByID(secondChannelId)
  const isListShown = useAppSelector(({ common }) => common.memberList.memberListStatus === 1)
  const common = useService(CommonServices)
  const isMember = useCheckIsLv1Inside()
  function toggleMembers() {
    const type = room?.secondChannelType
    roomDots.membersToggled({ firstChannelId, secondChannelId, type, isListShown })
    common.toggleMemberListStatus()
  }
  return (
    <header className={styles.title}>
      <Icon type="mic" size={20} />
      <h1>{room?.secondChannelName}</h1>
      <ModeSelector />
      <button
        type="button"
        aria-label="成员列表"
        aria-pressed={isListShown}
        disabled={!isMember}
        className={styles.count}
        onClick={toggleMembers}
      >
        <Icon type="user2" size={18} />
        {room?.onlinePeopleNum ?? 0}/{room?.maxPeopleNum ?? 0}
      </button>
      <CornerMenu />
    </header>
  )
}

/** What the user may do in the room that is shown, once he is in it. */
function useRights() {
  const { isJoinedVoiceChannel, firstChannelId, secondChannelId } = useCurrentVisitChannelID()
  const rights = useAppSelector((state) => state.permissionReducer.lv2ChannelPermissionData)
  return { isJoinedVoiceChannel, room: { firstChannelId, secondChannelId }, rights }
}

function ModeSelector() {
  const dispatch = useAppDispatch()
  const { isJoinedVoiceChannel, room, rights } = useRights()
  const mode = useAppSelector(({ voiceCornerMenuStore }) => voiceCornerMenuStore.voiceMode)
  const isKnown = useAppSelector(({ voiceContentStore }) =>
    Boolean(voiceContentStore.channelInfo.secondChannelId),
  )
  const canChange = isJoinedVoiceChannel && rights.voiceChangeMode

  async function choose(next: VoiceMode) {
    const content = VoiceModeConfirmTipsList[next]
    const question = { title: '切换语音模式', content, okText: '切换', width: 420 }
    if ((await ask(question)) !== 'ok') return
    const isStillThere = placeNow()
    const reply = await change('audio/manage/switchMode', { ...room, changeModeType: next })
    if (reply?.error !== 0) return
    if (isStillThere()) dispatch(voiceCornerMenuSlice.actions.setVoiceMode(next))
    dot.click('200500J0400C', {
      _pinid: String(room.firstChannelId),
      _s_pinid: String(room.secondChannelId),
      _click_results: String(next),
      _q_reason: '1',
    })
  }
  if (!isKnown) return null
  const tip = { 'data-hint': VoiceModeTipsList[mode], 'data-hint-placement': 'left' }
  if (!canChange) return <span {...tip}>{VoiceModeList[mode]}</span>
  const others = Object.values(VoiceMode).filter((other) => other !== mode)
  return (
    <HoverMenu
      label="语音模式"
      entries={others.map((other) => ({
        key: String(other),
        label: VoiceModeList[other],
        hint: VoiceModeTipsList[other],
        onClick: () => choose(other),
      }))}
    >
      <button type="button" className={styles.count} {...tip}>
        {VoiceModeList[mode]}
        <Icon type="arrow-down" size={12} />
      </button>
    </HoverMenu>
  )
}

function CornerMenu() {
  const { isJoinedVoiceChannel, room, rights } = useRights()
  const isMuted = useAppSelector(
    ({ voiceContentStore }) => Number(voiceContentStore.channelInfo.channelBanStatus) === 2,
  )
  if (!isJoinedVoiceChannel || !rights.manage) return null
  const meuteType = isMuted ? 2 : 1
  const muteAll = {
    key: 'muteAll',
    label: meuteAllTypes[meuteType].title,
    onClick: () => menuItemMuteAll({ meuteType, ...room }),
  }
  const settings = {
    key: 'set',
    label: '设置',
    onClick: () => showRoomSettings(room.secondChannelId),
  }
  return (
    <HoverMenu label="子频道管理" entries={rights.voiceMicAll ? [settings, muteAll] : [settings]}>
      <IconButton label="子频道管理" data-hint-placement="left">
        <Icon type="more" size={18} />
      </IconButton>
    </HoverMenu>
  )
}
