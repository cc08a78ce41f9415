import dayjs from 'dayjs'
import type { ApiEnvelope } from '#common/webapi/types'
import { change, read } from '../../channels/channel-api'
import type { Id } from '../user-card-info'

/** Somebody who wants to join, and what was decided. */
export interface JoinApplyRecord {
  applyId: number
  uid: number
  userHashId?: string
  userName?: string
  userAvator?: string
  /** Seconds since 1970. */
  applyTime: number
  applyMsg?: string
  applyStatus: number
  applyExpired?: boolean
  opUserName?: string
}

/** Tabs as the server numbers them. */
export const ALL = 0
export const PENDING = 1
export type Tab = typeof ALL | typeof PENDING

export const APPLY_STATUS = { pending: 1, passed: 2, refused: 3 } as const

const PATH = 'accessApply/apply'

interface ApplicationPage {
  records?: JoinApplyRecord[]
  total?: number
  size?: number
}

/** Nothing where nobody answers. */
export const queryApplications = (query: {
  firstChannelId: Id
  applyStatus: Tab
  pageIndex: number
  pageSize: number
}): Promise<ApiEnvelope<ApplicationPage> | undefined> =>
  read<ApplicationPage>(`${PATH}/query`, query)

interface Decision {
  firstChannelId: Id
  uid: number
  applyId: number
}

export const passApplication = (decision: Decision) => change(`${PATH}/pass`, decision, null)

export const refuseApplication = (
  decision: Decision & { refuseMsg: string; addToBlacklist: 0 | 1 },
) => change(`${PATH}/refuse`, decision, null)

export function formatApplyTime(seconds: number, now = dayjs()): string {
  const time = dayjs.unix(seconds)
  if (time.isSame(now, 'day')) return time.format('今日 HH:mm')
  return time.format(time.isSame(now, 'month') ? 'MM月DD日 HH:mm' : 'YYYY年MM月DD日 HH:mm')
}
