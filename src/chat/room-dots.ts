import { pczvsub } from '../analytics/pczvsub'

interface Switch {
  firstChannelId: number
  secondChannelId: number
  type: number | undefined
  /** Before the click. */
  isNotified: boolean
}

/** What users do in the title bar of a room. */
export const roomDots = {
  noticesSwitched: ({ firstChannelId, secondChannelId, type, isNotified }: Switch) =>
    pczvsub({
      action_code: '200500J01008',
      ext: {
        __pinid: String(firstChannelId),
        _s_pinid: String(secondChannelId),
        _is_open: isNotified ? '0' : '1',
        _zpindao_type: type,
      },
    }),
}
