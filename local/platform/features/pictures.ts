import * as v from 'valibot'
import { BAD_REQUEST, Refusal, SIGN_IN_NEEDED, success } from '../envelope'
import { checkFields } from '../fields'
import type { Addresses, Feature } from '../hosts'
import { userOfToken } from '../sessions'
import { anyone } from '../signed-requests'

/** Address of a stored picture; clients add a size to it. */
export const pictureAddress = (addresses: Addresses, id: string) =>
  `${addresses.main}/picture/${id}`

const Upload = v.object({ file: v.instance(Blob), token: v.optional(v.string(), '') })

export const pictures: Feature = {
  main(host, { pictures }) {
    // Every size is answered with the picture itself: clients scale what they draw.
    for (const size of ['', '/rs198', '/rsh198', '/rsbase', '/rshbase']) {
      host.get<{ Params: { id: string } }>(
        `/picture/:id${size}`,
        anyone,
        async ({ params }, reply) => {
          const bytes = await pictures.read(params.id)
          if (!bytes) return reply.callNotFound()
          const type = params.id.split('.')[1]
          return reply
            .header('content-type', `image/${type === 'jpg' ? 'jpeg' : type}`)
            .header('cache-control', 'public, max-age=31536000, immutable')
            .send(bytes)
        },
      )
    }
  },

  pc(host, { addresses, pictures, state }) {
    host.post('/pcgapi/ordnc/messaging/usermanager/upload/uploadPic', anyone, async ({ body }) => {
      const { file, token } = checkFields(Upload, body)
      if (userOfToken(state, token) === undefined) throw new Refusal(SIGN_IN_NEEDED, '请先登录')
      const picture = pictures.add(Buffer.from(await file.arrayBuffer()))
      if (!picture) throw new Refusal(BAD_REQUEST, '图片格式不支持')
      const { id, ...details } = picture
      return success({ url: pictureAddress(addresses, id), ...details })
    })
  },
}
