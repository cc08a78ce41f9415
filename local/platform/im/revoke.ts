import type { Platform } from '../hosts'
import type { StoredMessage } from './chat'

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
