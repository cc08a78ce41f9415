import type {} from '../services/dialog-bus/events'
import type { AudienceParams } from './pickers/audience'
import type { ContentSourceParams } from './pickers/content-source'

type ChannelId = string | number

export type SelectSubChannels = { dialogName: 'DIALOG_SELECT_SUBCHANNEL'; dialogTitle: string } & (
  | { type: 'view'; viewedSecondChannelIdList: ChannelId[] }
  | { type: 'voice'; voicedSecondChannelIdList: ChannelId[] }
)

declare module '../services/dialog-bus/events' {
  interface InteractEvents {
    CLICK_GROUP_MENU:
      | 'CREATE_GROUP'
      | 'CREATE_SUB_CHANNEL'
      | { type: 'EDIT_GROUP_NAME' | 'DELETE_GROUP'; groupId: number }
      | { type: 'DELETE_SUB_CHANNEL'; subChannelId: number }
      | { type: 'DIALOG_ADD_SUB_CHANNEL_USER'; subChannelId: number; identityGroupId: string }
      | { type: 'DIALOG_SET_SUB_CHANNEL'; subChannelID: number }
    SHOW_DIALOG:
      | 'DIALOG_ADD_USER'
      | 'DIALOG_ADD_USER_BY_TYPE'
      | 'DIALOG_POST_SUB_CHANNEL_SETTINGS'
      | SelectSubChannels
      | { subType: 'DIALOG_CONTENT_SOURCE'; params: ContentSourceParams }
      | { subType: 'DIALOG_CAN_LOOK'; params: AudienceParams }
      | {
          type: 'showLeftAsideMouseRightMenu'
          event: Pick<MouseEvent, 'clientX' | 'clientY' | 'target'>
        }
    CLICK_CREATE_IDENTITY_GROUP: 'CREATE_IDENTITY_GROUP_NORMAL' | 'CREATE_IDENTITY_GROUP_FANS'
    /** The settings of a sub-channel are done with. */
    SUB_CHANNEL_MANAGE: undefined
    SUBSCRIBE_DIALOG: undefined
    /** The members of an identity group, or the administrators of a sub-channel, changed. */
    DIALOG_ADDUSER_CHANGE: undefined
    DIALOG_SELECT_SUBCHANNEL_CHANGE: undefined
  }
}
