import { pczvsub } from '../analytics/pczvsub'

interface Room {
  firstChannelId: number
  secondChannelId: number
  type: number | undefined
}

/** As it was before the click. */
type Switch = Room & { isNotified: boolean }
type Toggle = Room & { isListShown: boolean }

/** What users do in the title bar of a room. */
export const roomDots = {
  membersToggled: ({ firstChannelId, secondChannelId, type, isListShown }: Toggle) =>
    pczvsub({
      action_code: '200500J0100A',
      ext: {
        _pinid: String(firstChannelId),
        _s_pinid: String(secondChannelId),
        _is_open: isListShown ? '0' : '1',
        _zpindao_type: String(type),
      },
    }),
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
