import type { Subject } from 'rxjs'

/** @offered */
export const STREAM_KEY = {
  UPDATE_ALL: 'UPDATE_ALL',
  UPDATE_FIRST_CHANNEL: 'UPDATE_FIRST_CHANNEL',
  UPDATE_SECOND_CHANNEL: 'UPDATE_SECOND_CHANNEL',
  UPDATE_SUB_CHANNEL_INFO_REQ: 'UPDATE_SUB_CHANNEL_INFO_REQ',
  UPDATE_SUB_CHANNEL_INFO: 'UPDATE_SUB_CHANNEL_INFO',
  EXIT_SUB_CHANNEL_HANDLE: 'EXIT_SUB_CHANNEL_HANDLE',
  ENTER_SUB_CHANNEL_CHECK: 'ENTER_SUB_CHANNEL_CHECK',
  ENTER_SUB_CHANNEL_PASS: 'ENTER_SUB_CHANNEL_PASS',
  UPDATE_TODO_USER_LIST: 'UPDATE_TODO_USER_LIST',
  RELOAD_CHANNEL: 'RELOAD_CHANNEL',
  SET_ALL_READ: 'SET_ALL_READ',
} as const

/** @offered */
export const MESSAGE_LIST_STREAM_KEYS = {
  LIST_READY_DONE: 'LIST_READY_DONE',
  CHAT_MESSAGE_SCROLL_TO_BOTTOM: 'CHAT_MESSAGE_SCROLL_TO_BOTTOM',
  AT_ME_SUB_CHANNEL_LIST: 'AT_ME_SUB_CHANNEL_LIST',
  SEND_A_MESSAGE: 'SEND_A_MESSAGE',
  /** Followed by "-" and the sequence number of the message. */
  REVOKE_MESSAGE_SUB: 'REVOKE_MESSAGE_SUB',
} as const

/** What each stream carries. */
export interface Streams {
  /** All permission data of the visited channel is out of date. */
  UPDATE_ALL: Subject<void>
  UPDATE_FIRST_CHANNEL: Subject<void>
  UPDATE_SECOND_CHANNEL: Subject<void>
  /** Whether the visited sub-channel's permissions are being fetched; absent means they are. */
  UPDATE_SUB_CHANNEL_INFO_REQ: Subject<boolean | undefined>
  /** The first-level channel whose visited sub-channel is gone. */
  EXIT_SUB_CHANNEL_HANDLE: Subject<string | number>
  ENTER_SUB_CHANNEL_CHECK: Subject<void>
  ENTER_SUB_CHANNEL_PASS: Subject<void>
  UPDATE_TODO_USER_LIST: Subject<void>
  /** The server has refused what the user did with a to-do: it isn't what it seemed. */
  TODO_REFUSED: Subject<void>
  RELOAD_CHANNEL: Subject<{ firstChannelId: number; secondChannelId?: number }>
  SET_ALL_READ: Subject<void>

  /** Replays: whoever comes after the latest page was loaded still hears of it. */
  LIST_READY_DONE: Subject<void>
  /** Whether to scroll; absent means yes. */
  CHAT_MESSAGE_SCROLL_TO_BOTTOM: Subject<boolean | undefined>
  AT_ME_SUB_CHANNEL_LIST: Subject<unknown[]>
  SEND_A_MESSAGE: Subject<void>
  [revokedMessage: `REVOKE_MESSAGE_SUB-${number}`]: Subject<void>

  /** Replays. Empty after a failed sign-in. */
  IM_INSTANCE: Subject<{ instance: unknown; timUid: string } | undefined>
}
