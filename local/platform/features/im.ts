import { randomUUID } from 'node:crypto'
import { callerOf } from '../caller'
import { success } from '../envelope'
import type { Feature } from '../hosts'
import { ChatLines } from '../im/lines'
import { pictureAddress } from './pictures'

export const im: Feature = {
  main(_host, platform) {
    new ChatLines(platform).open()
  },

  pc(host, { addresses, state }) {
    host.get('/japi/channel/pc/user/bjSign', (request) => {
      const { hashUid, nickname, avatar } = callerOf(request, state)
      // The signature is for the IM service of the web, which isn't a part of this platform.
      const sig = randomUUID()
      return success({ uid: hashUid, nickname, icon: pictureAddress(addresses, avatar), sig })
    })
  },
}
