import { signedInCaller } from '../callers'
import { Refusal, success } from '../envelope'
import type { Feature } from '../hosts'

const PHONE_NEEDED = 21005

/** Whoever has bound a phone may found a channel. */
export const creatingChannels: Feature = {
  pc(host, { state }) {
    host.get('/japi/channel/pc/v3/first/preCheckApplyCreateChannel', (request) => {
      const uid = signedInCaller(state, request)
      if (!state.credentials[uid]?.phone) throw new Refusal(PHONE_NEEDED, '请先绑定手机')
      return success({ checkPass: true })
    })
  },
}
