import type { ChatListMessage } from './chat-list-message'

/** Refusals that the same words would meet again. */
const FAIL_ERR_LIST = [10101, 10102, 10137, 80001]

export const mayTryAgain = ({ errorCode }: Pick<ChatListMessage, 'errorCode'>) =>
  !FAIL_ERR_LIST.includes(errorCode ?? 0)
