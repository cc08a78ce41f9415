import { signedInCaller } from '../callers'
import { success } from '../envelope'
import type { Feature } from '../hosts'
import { pictureAddress } from './pictures'

export const profile: Feature = {
  pc(host, { addresses, state }) {
    host.get('/Virovo/member/myinfo', (request) => {
      const uid = signedInCaller(state, request)
      const { nickname = '', avatar = '' } = state.accounts[uid] ?? {}
      const { phone } = state.credentials[uid] ?? {}
      const picture = pictureAddress(addresses, avatar)
      return success({
        uid,
        username: String(uid),
        nickname,
        avatar: { small: picture, middle: picture, big: picture },
        phone_status: phone ? 1 : 0,
        mobile_phone: phone?.replace(/^.* (.*)....(....)$/, '$1****$2') ?? '',
      })
    })
  },
}
