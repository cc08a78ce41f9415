import { OUT_EVENT } from '#common/im/events'
import { TYPES } from '#common/im/types'

/** Names that the IM clients, the services above them and the chat share. */
export const IM = {
  EVENT: OUT_EVENT,
  TYPES: { ...TYPES, TIM_GROUP_SYSTEM_NOTICE_ELEM: TYPES.MSG_GRP_SYS_NOTICE },
  /** What the page tells the clients of where the user is. */
  UI_EVENT: {
    ENTER_CHANNEL: 'ENTER_CHANNEL',
    LEAVE_CHANNEL: 'LEAVE_CHANNEL',
    ADD_HEARTBEAT: 'ADD_HEARTBEAT',
  },
} as const

/** The ways to the IM service: through the host's native engine, or through its web client. */
export const IM_SDK_TYPE = { zim: 'zim', tim: 'tim' } as const

export type IM_SDK_TYPE = (typeof IM_SDK_TYPE)[keyof typeof IM_SDK_TYPE]

export const IM_SDK_STATE = { READY: 'ready', FAILED: 'failed' } as const

export type IM_SDK_STATE = (typeof IM_SDK_STATE)[keyof typeof IM_SDK_STATE]
