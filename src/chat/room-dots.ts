import { dot } from '../analytics/dots'
import { pczvsub } from '../analytics/pczvsub'
import type { PageView } from '../channels/entering/page-views'
import { getDitchParams } from '../log/ditch'

interface Room {
  firstChannelId: number
  secondChannelId: number
  type: number | undefined
}

/** As it was before the click. */
type Switch = Room & { isNotified: boolean }
type Toggle = Room & { isListShown: boolean }

/** That users look at a room, and what they do in its title bar. */
export const roomDots = {
  viewed({ event_id, type, ext }: PageView) {
    const { _need_password: _, _dura, ...place } = ext
    const time = _dura !== undefined && { _dur: _dura }
    const fields = { ...getDitchParams().ext, ...place, ...time }
    pczvsub({ action_code: '200500J02001', event_id, type, ext: fields }).catch(() => {})
  },
  membersToggled: ({ firstChannelId, secondChannelId, type, isListShown }: Toggle) =>
    dot.click('200500J0100A', {
      _pinid: String(firstChannelId),
      _s_pinid: String(secondChannelId),
      _is_open: isListShown ? '0' : '1',
      _zpindao_type: String(type ?? ''),
    }),
  noticesSwitched: ({ firstChannelId, secondChannelId, type, isNotified }: Switch) =>
    dot.click('200500J01008', {
      __pinid: String(firstChannelId),
      _s_pinid: String(secondChannelId),
      _is_open: isNotified ? '0' : '1',
      _zpindao_type: String(type ?? ''),
    }),
}
