/** Names of the user's rights in a first-level channel, by the server's permission points. */
export const LV1_CHANNEL_PERMISSION_POINT_NAMES = {
  more: 'permission.firstChannel.more',
  moreManage: 'permission.firstChannel.more.manage',
  moreCreateGroup: 'permission.firstChannel.more.createGroup',
  moreCreateSubChannel: 'permission.firstChannel.more.createSubChannel',
  exit: 'permission.firstChannel.more.exit',
  secondChannel: 'permission.firstChannel.more.manage.secondChannel',
  nameEdit: 'permission.firstChannel.nameEdit',
  dragDrop: 'permission.secondChannelList.item.move',
  addManageMember: 'permission.identityGroup.manager.addMember',
  groupIdEdit: 'permission.secondChannel.modal.edit',
  groupNameEdit: 'permission.secondChannelList.right.groupEdit',
  groupNotify: 'permission.secondChannelList.right.notify',
  groupDelete: 'permission.secondChannelList.right.groupDelete',
  delete: 'permission.secondChannel.delete',
  closeChannel: 'permission.firstChannel.closeChannel',
} as const

/** The same in a sub-channel. */
export const LV2_CHANNEL_PERMISSION_POINT_NAMES = {
  manage: 'permission.secondChannel.manage',
  chatSpeak: 'permission.chat.speak',
  messageMore: 'permission.message.more',
  messageTop: 'permission.message.top',
  messageRevoke: 'permission.message.revoke',
  postSend: 'permission.post.send',
  postManage: 'permission.post.manage',
  voiceMicAll: 'permission.voice.mic.all',
  toDo: 'permission.message.todo',
  welcome: 'permission.user.second.audio.welcome',
  voiceChangeMode: 'permission.audio.changemode',
  micromanage: 'permission.audio.micromanage',
} as const

/** Entries of a sub-channel's context menu. */
export const LV2_RIGHT_MENU_PERMISSION_POINT_NAMES = {
  markRead: 'permission.second.rightMenu.markRead',
  notify: 'permission.second.rightMenu.notify',
  setting: 'permission.second.rightMenu.setting',
  delete: 'permission.second.rightMenu.delete',
  subManage: 'permission.second.rightMenu.subManage',
} as const

/** Entries of a member's context menu. */
export const MEMBER_LIST_RIGHT_MENU = {
  AT: 'at',
  PRIVATE: 'private',
  VOLUME: 'Volume',
  FORBID_VOICE: 'forbidVoice',
  ADD_GROUP: 'addGroup',
  REMOVE: 'remove',
  HANGUP: 'hangUp',
  SWITCH_VOICE: 'switchVoice',
  TRANSFERTEAMOWNER: 'transferTeamOwner',
  SETTEAMOWNER: 'setTeamOwner',
  INVITEJOINVOICE: 'inviteJoinVoice',
  LEAVEVOICE: 'leaveVoice',
} as const

/**
 * The point that each of those entries needs.
 */
export const MEMBER_LIST_RIGHT_MENU_PERMISSION = {
  AT: 'permission.user.rightMenu.at',
  PRIVATE: 'permission.user.rightMenu.mail',
  VOLUME: 'permission.user.rightMenu.receiveVoice',
  FORBID_VOICE: 'permission.user.rightMenu.forbid',
  ADD_GROUP: 'permission.user.rightMenu.addIdentify',
  REMOVE: 'permission.user.rightMenu.removeChannel',
  HANGUP: 'permission.user.rightMenu.audio.hangUp',
  SWITCH_VOICE: 'permission.voice.mic.operate',
  TRANSFERTEAMOWNER: 'permission.user.rightMenu.audio.transferTeamOwner',
  SETTEAMOWNER: 'permission.user.rightMenu.audio.setTeamOwner',
  INVITEJOINVOICE: 'permission.user.rightMenu.audio.inviteJoinVoice',
  LEAVEVOICE: 'permission.user.rightMenu.audio.leaveVoice',
} as const
