import type { FastifyReply } from 'fastify'
import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, SIGN_IN_NEEDED, success } from '../envelope'
import { checkFields } from '../fields'
import type { Addresses, Feature, Platform } from '../hosts'
import { media } from '../seeds/media'
import { userOfToken } from '../sessions'
import { anyone } from '../signed-requests'

/** Address of a stored picture; clients add a size to it. */
export const pictureAddress = (addresses: Addresses, id: string) =>
  `${addresses.main}/picture/${id}`

/** Empty for an address that isn't of here. */
export const readPictureId = (address: string, { main }: Addresses) =>
  address.startsWith(`${main}/picture/`) ? (address.slice(main.length).split(/[/?]/)[2] ?? '') : ''

/** The id of a picture that was uploaded here. */
export async function findPicture(
  { addresses, pictures }: Pick<Platform, 'addresses' | 'pictures'>,
  address: string,
): Promise<string> {
  const id = readPictureId(address, addresses)
  if (await pictures.read(id)) return id
  throw new Refusal(BAD_REQUEST, '图片不存在，请重新上传')
}

/** Names of the reduced copies, with their shorter side. */
const SIZES = { rs198: 198, rsh198: 198, rsbase: 720, rshbase: 720 }

interface Picture {
  Params: { id: string }
}

/** What a picture of a channel is for. */
const Purpose = v.object({ source: v.picklist(['firstChannelIcon', 'firstChannelBanner']) })
const Upload = v.object({ file: v.instance(Blob), token: v.optional(v.string(), '') })

export const pictures: Feature = {
  main(host, { pictures }) {
    const answer = async (id: string, reply: FastifyReply, bytes: Buffer | undefined) => {
      if (!bytes) return reply.callNotFound()
      const type = id.split('.')[1]
      return reply
        .header('content-type', `image/${type === 'jpg' ? 'jpeg' : type}`)
        .header('cache-control', 'public, max-age=31536000, immutable')
        .send(bytes)
    }
    host.get<Picture>('/picture/:id', anyone, async ({ params: { id } }, reply) =>
      answer(id, reply, await pictures.read(id)),
    )
    for (const [size, side] of Object.entries(SIZES)) {
      host.get<Picture>(`/picture/:id/${size}`, anyone, async ({ params: { id } }, reply) =>
        answer(id, reply, await pictures.reduce(id, side)),
      )
    }
    // Only what has come with the platform has been converted.
    host.get<Picture>('/picture/:id/giflive2mp4', anyone, async ({ params: { id } }, reply) => {
      const video = media.get(id.replace(/\.gif$/, '.mp4'))
      if (!id.endsWith('.gif') || !video) return reply.callNotFound()
      return reply.header('content-type', 'video/mp4').send(video)
    })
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

    host.post('/japi/channel/pc/common/upload/uploadImageAndCheckSync', async (request) => {
      signedInCaller(state, request)
      checkFields(Purpose, request.query)
      const { file } = checkFields(Upload, request.body)
      const picture = pictures.add(Buffer.from(await file.arrayBuffer()))
      if (!picture) throw new Refusal(BAD_REQUEST, '图片格式不支持')
      return success({ original: pictureAddress(addresses, picture.id) })
    })
  },
}
