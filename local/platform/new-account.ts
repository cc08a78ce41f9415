import { createHash } from 'node:crypto'
import { avatarOf } from './pictures'
import type { Account } from './state'

export const newAccount = (uid: number, nickname: string): Account => ({
  uid,
  hashUid: createHash('md5').update(`user ${uid}`).digest('hex').slice(0, 16),
  nickname,
  avatar: avatarOf(uid),
})
