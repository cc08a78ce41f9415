/*
 * Opens the native and the web chat lines on the main host, and on the pc host hands a signed-in
 * user his own hashed id, name, picture and a signature.
 */
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import type { Feature } from '../hosts'
import { ChatLines } from '../im/lines'
import { signatureFor } from '../im/signatures'
import { viewUser } from '../im/views'
import { sessionOfToken } from '../sessions'

export const im: Feature = {
  main(_host, platform) {
    new ChatLines('native', platform).open()
    new ChatLines('web', platform).open()
  },

  pc(host, platform) {
    host.get('/japi/channel/pc/user/bjSign', (request) => {
      const { secrets, state } = platform
      const uid = signedInCaller(state, request)
      const { hashId, nickname, avatar } = viewUser(platform, uid)
      // The signature is made from the session behind the token header, not from the uid.
      const session = sessionOfToken(state, String(request.headers.token))
      const sig = signatureFor(secrets, session)
      return success({ uid: hashId, nickname, icon: avatar, sig })
    })
  },
}
