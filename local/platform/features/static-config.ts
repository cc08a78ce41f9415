import type { Feature } from '../hosts'

const config = {
  selfCreateSwitch: 1,
  /** Where stickers travel as elements of their own; elsewhere they are pictures. */
  facePubStatus: 0,
  faceChanList: [6100001],
  /** Colours on offer for identity groups. */
  identityColorList: ['#d9674a', '#f0a020', '#3fa372', '#4a8fd9', '#9b6ad9', '#8a93a6'],
}

export const staticConfig: Feature = {
  pc(host, { state }) {
    // Clients keep the whole answer, which has no envelope.
    host.get('/japi/channel/pc/staticConfig/common', () => ({
      ...config,
      ...state.clientConfig,
    }))
  },
}
