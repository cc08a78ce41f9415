/*
 * Takes in a video in three steps: a signed-in user gets a signature, the file is sent to the main
 * host with it, and the user then saves the file's id under the record he was given. The shared
 * video store links the steps, since it issues the permission, takes the file and is asked whether
 * the two belong together. The remaining routes hand out a video's address and send its content.
 */
import { send } from '@fastify/send'
import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { checkFields } from '../fields'
import type { Addresses, Feature } from '../hosts'
import { anyone } from '../signed-requests'

const UPLOADS = '/pcgapi/ordnc/messaging/usermanager/upload'

const Upload = v.object({ signature: v.string(), file: v.instance(Blob) })
const Commit = v.object({ fileId: v.string() })
const Saving = v.object({
  record_id: v.string(),
  media_commit: v.pipe(v.string(), v.parseJson(), Commit),
})

/**
 * One name and one extension: clip-1.mp4 passes, while a/b.mp4 and a.b.mp4 do not, so the id adds
 * no further path to the address.
 */
const Playing = v.object({ fid: v.pipe(v.string(), v.regex(/^[\w-]+\.\w+$/)) })

const addressOf = ({ main }: Addresses, id: string) => `${main}/video/${id}`

/** The platform permits an upload and saves what has come of it; a service beside it takes the file. */
export const videos: Feature = {
  pc(host, { addresses, state, videos }) {
    host.post(`${UPLOADS}/getVodUploadToken`, (request) => {
      const { key, signature } = videos.permit(signedInCaller(state, request))
      return success({ credentials: { token: signature }, init_id: key, record_id: key })
    })

    host.post(`${UPLOADS}/saveVideo`, (request) => {
      const uid = signedInCaller(state, request)
      // media_commit arrives as JSON text inside the form and comes out parsed; text that is not
      // JSON is refused as a wrong field.
      const { record_id, media_commit } = checkFields(Saving, request.body)
      const { fileId } = media_commit
      if (!videos.isOwn(uid, record_id, fileId)) throw new Refusal(BAD_REQUEST, '视频不存在')
      const url = addressOf(addresses, fileId)
      return success({ fid: fileId, video: { stream: { origin: { url } } } })
    })

    // Every video is kept in one size.
    host.post(`${UPLOADS}/getVideoPlayInfos`, (request) => {
      signedInCaller(state, request)
      const { fid } = checkFields(Playing, request.body)
      return success({ list: [{ resolution: 2, url: addressOf(addresses, fid) }] })
    })
  },

  main(host, { addresses, videos }) {
    host.post('/local/videos', async ({ body }) => {
      const { signature, file } = checkFields(Upload, body)
      const fileId = videos.add(signature, Buffer.from(await file.arrayBuffer()))
      if (!fileId) throw new Refusal(BAD_REQUEST, '签名无效或视频格式不支持')
      return success({ fileId, video: { url: addressOf(addresses, fileId) } })
    })

    // Players ask for the part that they show.
    host.get<{ Params: { id: string } }>('/video/:id', anyone, async (request, reply) => {
      // The status and headers depend on the request, such as 206 for a range, so they must go out
      // together with the stream.
      const { statusCode, headers, stream } = await send(request.raw, `/${request.params.id}`, {
        root: videos.folder,
        index: false,
      })
      return reply.code(statusCode).headers(headers).send(stream)
    })
  },
}
