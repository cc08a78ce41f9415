import { newAccount } from './new-account'
import type { Credentials, State } from './state'

export const DEMO_ACCOUNT = '林间小鹿'

const ban = {
  reason: '多次发布广告',
  operate_time: '2024-05-06 12:30:00',
  expire_time: '2099-12-31 00:00:00',
}

/** One account for each thing that a sign-in can lead to. */
const rows: [uid: number, nickname: string, Credentials][] = [
  [30010001, DEMO_ACCOUNT, { phone: '86 13800000001' }],
  [30010002, '夏天的汽水', { phone: '86 13800000002' }],
  [30010003, '夜里写诗', { phone: '1 2025550103' }],
  [30010011, '还没绑手机', {}],
  [30010012, '被封的号', { phone: '86 13800000012', ban }],
  [30010013, '不太安全的号', { phone: '86 13800000013', isAtRisk: true }],
]

/** All of them have the same password, as the state keeps it. */
export function seedCredentials({ accounts, credentials }: State, password?: string): void {
  for (const [uid, nickname, own] of rows) {
    accounts[uid] ??= newAccount(uid, nickname)
    credentials[uid] = { ...own, password }
  }
}
