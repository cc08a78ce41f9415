import { randomUUID } from 'node:crypto'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import type { Feature } from '../hosts'
import { ChatLines } from '../im/lines'
import { viewUser } from '../im/views'

export const im: Feature = {
  main(_host, platform) {
    new ChatLines(platform).open()
  },

  pc(host, platform) {
    host.get('/japi/channel/pc/user/bjSign', (request) => {
      const uid = signedInCaller(platform.state, request)
      const { hashId, nickname, avatar } = viewUser(platform, uid)
      // The signature is for the IM service of the web, which isn't a part of this platform.
      return success({ uid: hashId, nickname, icon: avatar, sig: randomUUID() })
    })
  },
}
