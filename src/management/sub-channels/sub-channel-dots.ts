import { isChatType } from '#common/channel-kinds'
import { dot, streamDot } from '../../analytics/dots'
import { getStore } from '../../store/app-store'

interface Place {
  _pinid: string
  _s_pinid?: string
}

/** Whether a room was changed or created. */
const [CHANGED, CREATED] = [1, 2] as const
const [PICKED, SAVED] = [0, 1] as const

const slowMode = (place: Place, _com_type: number, _page_type: number, _status: number) => {
  const ext = { ...place, _com_type, _page_type, _status }
  streamDot.click('20010220200W', ext)
}

const settings = (place: Place, type: number, event_id: number, more = {}) => {
  const ext = { _zpindao_type: String(type), ...place, ...more }
  dot.report('200500J0100E', event_id, ext)
}

/** What analytics learns of a room's settings. */
export const settingsDots = {
  shown: (place: Place, type: number) => settings(place, type, 2),
  shownToOwner(place: Place, subChannelId: number, type: number) {
    if (!isChatType(type)) return
    const configs = getStore().getState().common.config.secondChannelConfig
    const ext = { ...place, _is_open: configs[subChannelId]?.notifyStatus ? '0' : '1' }
    streamDot.expose('20010220200O', ext)
  },
  saved: (
    place: Place,
    { secondChannelType }: { secondChannelType: number },
    { maxPeopleNum = 1, password }: { maxPeopleNum?: number | undefined; password: string },
  ) =>
    settings(place, secondChannelType, 1, {
      _com_num: String(maxPeopleNum),
      _msg: password ? '1' : '0',
    }),
  slowModePicked: (place: Place, index: number) => slowMode(place, index, CHANGED, PICKED),
  slowModeSaved: (place: Place, index: number) => slowMode(place, index, CHANGED, SAVED),
}

/** And of a new one. */
export const creationDots = {
  slowModePicked: (place: Place, index: number) => slowMode(place, index, CREATED, PICKED),
}
