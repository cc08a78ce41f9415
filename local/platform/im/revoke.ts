import { BAD_REQUEST, Refusal } from '../envelope'
import type { Platform } from '../hosts'
import type { StoredMessage } from './chat'

const REVOCABLE_FOR = 60_000

/** Everybody may take his own messages back for a while. */
export function mustRevoke(
  message: StoredMessage | undefined,
  uid: number,
): asserts message is StoredMessage {
  if (message?.uid !== uid) throw new Refusal(BAD_REQUEST, '只能撤回自己的消息')
  if (!message.isRevoked && Date.now() - message.time > REVOCABLE_FOR) {
    throw new Refusal(BAD_REQUEST, '该条消息已超过1分钟，无法撤回')
  }
}

/** The message stays in its place and says who took it back. */
export function revokeMessage(
  { chat, state }: Platform,
  message: StoredMessage,
  operator: number,
  isSent = true,
): void {
  if (message.isRevoked) return
  const account = state.accounts[operator]
  const recall = { recallOperatorId: account?.hashUid, recallOperatorName: account?.nickname }
  const cloudCustomData = JSON.stringify({ ...readRecord(message.cloudCustomData), recall })
  chat.change(message, { isRevoked: true, cloudCustomData }, isSent ? operator : undefined)
}

function readRecord(text: string): object {
  try {
    return JSON.parse(text)
  } catch {
    return {}
  }
}
