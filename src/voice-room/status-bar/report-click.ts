import { zvsub2 } from '../../analytics/stream-dots'

export const reportClick = (action_code: string) => zvsub2({ action_code, event_id: 1, type: 1 })
