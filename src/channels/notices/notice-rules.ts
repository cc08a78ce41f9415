import { EnumBizType } from '#common/biz-types'
import type { SystemNotice } from '../../im/im-observables'

/** What the rules may set going. */
export interface NoticeActions {
  updateAll(): void
  /** Of the open channel. */
  updateSubChannels(): void
  updateOpenChannel(changes: object): void
  updateRoom(notice: SystemNotice, changes: object): void
  updateRoomRights(notice: SystemNotice): void
  /** The channel's switches, and then its counters. */
  updateNotifyState(notice: SystemNotice): void
  updateAllNotifyStates(notice: SystemNotice): void
  updateIdentityGroups(notice: SystemNotice): void
  /** Membership and visible rooms. */
  updateMembership(firstChannelIds: unknown): void
  changeMembership(notice: SystemNotice): void
  updateMute(notice: SystemNotice): void
  updateMember(notice: SystemNotice, member: object): void
  updateChannelNickname(notice: SystemNotice): void
  updateChannelPicture(notice: SystemNotice, field: 'headUrl' | 'bannerUrl'): void
  tellRemoval(notice: SystemNotice): void
  askForRestart(): void
}

export interface NoticeRule {
  type: EnumBizType
  /**
   * The notice concerns the open channel, a joined one, the one that owns the open room, or the open
   * room; without it any.
   */
  about?: 'open' | 'joined' | 'owner' | 'room'
  /** Clients wait for a while and then ask once, or all would ask at the same moment. */
  delayed?: true
  act: (actions: NoticeActions, notice: SystemNotice) => void
}

const {
  CNChangeNameFailed,
  CNInfoModified,
  CancelSubscribeSubChannel,
  ChannelPasswordStatus,
  DefaultSubChannelInfo,
  FirstChannelAvtReset,
  FirstChannelBannerReset,
  GroupAdd,
  GroupDel,
  GroupModified,
  GroupModifiedFailed,
  GroupNicknameChangeNotice,
  GroupRankChange,
  IMTypeChange,
  IdentityDeled,
  IdentityModified,
  NotifyStatusChange,
  SubCNAdd,
  SubCNChangeName,
  SubCNChangeNameFailed,
  SubCNSendCD,
  TodoAllFinished,
  TodoReminder,
  TodoReminderOvertime,
  UserIdentityModified,
  UserInfoChange,
  UserMutedStatusModified,
  UserRemoveCN,
  UserSuperManageModified,
  VoiceMemberNumChanged,
  insideFirstChannel,
} = EnumBizType

type Act = NoticeRule['act']

const updateStanding: Act = (actions, notice) => {
  if (!notice.firstChannelId) return
  actions.updateMembership([notice.firstChannelId])
  actions.updateNotifyState(notice)
}
const updateStandingAndGroups: Act = (actions, notice) => {
  updateStanding(actions, notice)
  if (notice.firstChannelId) actions.updateIdentityGroups(notice)
}

/** These hold whatever is open. */
export const PAGE_RULES: readonly NoticeRule[] = [
  {
    type: NotifyStatusChange,
    act(actions, notice) {
      actions.updateNotifyState(notice)
      actions.updateIdentityGroups(notice)
    },
  },
  { type: IdentityModified, act: updateStandingAndGroups },
  { type: SubCNAdd, act: updateStanding },
  { type: IdentityDeled, act: updateStanding },
  { type: UserIdentityModified, act: updateStandingAndGroups },
  {
    type: UserSuperManageModified,
    act(actions, notice) {
      actions.updateMembership(notice.addFirstChannelIds)
      actions.updateAllNotifyStates(notice)
    },
  },
  {
    type: UserRemoveCN,
    act(actions, notice) {
      updateStanding(actions, notice)
      actions.tellRemoval(notice)
    },
  },
  { type: insideFirstChannel, act: (actions, notice) => actions.changeMembership(notice) },
  {
    type: FirstChannelAvtReset,
    act: (actions, notice) => actions.updateChannelPicture(notice, 'headUrl'),
  },
  {
    type: FirstChannelBannerReset,
    act: (actions, notice) => actions.updateChannelPicture(notice, 'bannerUrl'),
  },
  { type: UserMutedStatusModified, act: (actions, notice) => actions.updateMute(notice) },
  { type: IMTypeChange, act: (actions) => actions.askForRestart() },
  {
    type: UserInfoChange,
    act: (actions, notice) =>
      actions.updateMember(notice, { nick: notice.nickname, avatar: notice.icon }),
  },
]

const updateSubChannels: Act = (actions) => actions.updateSubChannels()
const updateAll: Act = (actions) => actions.updateAll()
const endToDos: Act = (actions, notice) => {
  if (Number(notice.hasStartTodo) === 0) actions.updateRoom(notice, { todoFlag: 0 })
}

/** These begin anew with each first-level channel that opens. */
export const CHANNEL_RULES: readonly NoticeRule[] = [
  { type: SubCNChangeName, about: 'open', delayed: true, act: updateSubChannels },
  { type: IdentityModified, about: 'joined', delayed: true, act: updateAll },
  { type: SubCNAdd, about: 'open', delayed: true, act: updateSubChannels },
  { type: GroupAdd, about: 'open', delayed: true, act: updateSubChannels },
  { type: GroupModified, about: 'open', delayed: true, act: updateSubChannels },
  { type: GroupDel, about: 'open', delayed: true, act: updateSubChannels },
  { type: GroupRankChange, about: 'open', delayed: true, act: updateSubChannels },
  {
    type: CNChangeNameFailed,
    about: 'open',
    act: (actions, { name }) => actions.updateOpenChannel({ name }),
  },
  {
    type: SubCNChangeNameFailed,
    about: 'open',
    act: (actions, notice) =>
      actions.updateRoom(notice, { secondChannelName: notice.secondChannelName ?? '' }),
  },
  { type: GroupModifiedFailed, about: 'open', delayed: true, act: updateSubChannels },
  {
    type: CNInfoModified,
    about: 'open',
    act: (actions, { firstChannelName: name, headUrl, bannerUrl, onlineCountSwitch }) =>
      actions.updateOpenChannel({ name, headUrl, bannerUrl, onlineCountSwitch }),
  },
  { type: IdentityDeled, about: 'joined', delayed: true, act: updateAll },
  { type: ChannelPasswordStatus, about: 'joined', delayed: true, act: updateSubChannels },
  { type: VoiceMemberNumChanged, about: 'joined', delayed: true, act: updateSubChannels },
  { type: CancelSubscribeSubChannel, about: 'open', delayed: true, act: updateSubChannels },
  {
    type: DefaultSubChannelInfo,
    about: 'open',
    act: (actions, { defaultSecondChannelId, defaultSecondChannelName }) =>
      actions.updateOpenChannel({ defaultSecondChannelId, defaultSecondChannelName }),
  },
  {
    type: GroupNicknameChangeNotice,
    about: 'owner',
    act: (actions, notice) => actions.updateChannelNickname(notice),
  },
  { type: UserIdentityModified, about: 'joined', act: updateAll },
  { type: UserSuperManageModified, act: updateAll },
  {
    type: TodoAllFinished,
    act: (actions, notice) => actions.updateRoom(notice, { todoFlag: 0 }),
  },
  { type: TodoReminderOvertime, act: endToDos },
  { type: TodoReminder, act: endToDos },
]

/** These begin anew with each sub-channel. */
export const ROOM_RULES: readonly NoticeRule[] = [
  {
    type: SubCNSendCD,
    about: 'room',
    delayed: true,
    act: (actions, notice) => actions.updateRoomRights(notice),
  },
]
