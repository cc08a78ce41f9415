import * as v from 'valibot'
import { login } from '../api/login'
import { logger } from '../logger'
import { httpins } from '../webapi/httpins/httpins'
import { mainHttp } from '../webapi/main-http'
import { ImageElement } from './elements/image-element'
import { MessageType } from './elements/message-type'
import { setImageInfoFromOrigin } from './elements/picture-sizes'
import type { UploadedElement } from './elements/uploaded-element'
import { VideoElement } from './elements/video-element'
import type { MessageJsSdk } from './records/message-js-sdk'
import { captureFirstFrame } from './uploads/first-frame'
import { ERROR_CODE, UploadBizError } from './uploads/upload-errors'
import { uploadToVideoService } from './uploads/video-service'

const UPLOADS = '/pcgapi/ordnc/messaging/usermanager/upload'

const address = v.pipe(v.string(), v.nonEmpty())
const id = v.pipe(v.union([v.string(), v.number()]), v.transform(String), v.nonEmpty())

const Picture = v.object({
  url: address,
  width: v.number(),
  height: v.number(),
  size: v.number(),
  md5: v.string(),
  fileType: v.nullish(v.string(), ''),
})
const PictureReply = v.object({ error: v.literal(0), data: Picture })

/** Lets one video in. */
const VideoToken = v.object({
  credentials: v.object({ token: v.string() }),
  init_id: id,
  record_id: id,
})

const SavedVideo = v.object({
  fid: id,
  video: v.object({ stream: v.object({ origin: v.object({ url: address }) }) }),
})

/**
 * Brings the file of a message to the platform's servers and fills their addresses into the message.
 * An upload belongs to the user for whom this was made.
 */
export class UploadModule {
  readonly #ending = new AbortController()

  constructor(
    private readonly appId: number,
    private readonly did: string,
  ) {}

  /** For a user who leaves: what is still on its way ends, so that it isn't sent as the next one's. */
  end(): void {
    this.#ending.abort()
  }

  async upload(message: MessageJsSdk): Promise<void> {
    if (message.type === MessageType.Image) await this.uploadImage(message)
    if (message.type === MessageType.Video) await this.uploadVideoByVod(message)
  }

  /** Every size tells the bytes of the whole picture. */
  async uploadImage(message: MessageJsSdk): Promise<void> {
    const [element] = message.elements
    const file = element instanceof ImageElement && element.content.file?.files[0]
    if (!file) throw new UploadBizError(ERROR_CODE.MESSAGE_IMAGE_SELECT_FILE_FIRST)
    report(message, element, 0)
    const { md5: uuid, size, fileType, ...full } = await this.#uploadPicture(file, toPictureFailure)
    report(message, element, 1)
    const origin = { originUrl: full.url, originWidth: full.width, originHeight: full.height }
    element.updateImageFormat(fileType)
    element.updateImageInfoArray([
      { uuid, size, ...full },
      { size, ...setImageInfoFromOrigin({ ...origin, min: 198 }) },
      { size, ...setImageInfoFromOrigin({ ...origin, min: 720 }) },
    ])
  }

  async uploadVideoByVod(message: MessageJsSdk): Promise<void> {
    const [element] = message.elements
    if (!(element instanceof VideoElement)) throw new UploadBizError(VIDEO_FAILED)
    const file = element.content.file as File
    const { picture, ...video } = await captureFirstFrame(file)
    const coverFile = new File([picture], file.name, { type: picture.type })
    const cover = await this.#uploadPicture(coverFile, toCoverFailure)
    const permit = await this.#askForPermit(file)
    try {
      const onProgress = (done: number) => report(message, element, done)
      const saved = await this.#uploadVideo(file, permit, onProgress)
      element.updateVideoId(saved.fid)
      element.updateVideoUrl(saved.video.stream.origin.url)
    } catch (error) {
      logger.error(VIDEO_FAILED.message, error)
      throw new UploadBizError(VIDEO_FAILED, error)
    }
    element.updateVideoFormat(endingOf(file.name))
    element.updateSnapshotInfo({ ...video, url: cover.url, uuid: cover.md5, size: picture.size })
    message.setElement(element)
  }

  async #uploadPicture(file: File, toFailure: (error: unknown) => Error) {
    try {
      const { token, jwtToken } = await this.#getTokens()
      const form = new FormData()
      const fields = { did: this.did, sizeType: 'im', appId: String(this.appId), token }
      form.append('file', file)
      for (const [name, value] of Object.entries(fields)) form.append(name, value)
      const headers = { 'Zv-Token': token, ...(jwtToken && { 'Jwt-Token': jwtToken }) }
      const { signal } = this.#ending
      const reply = await httpins.post(`${UPLOADS}/uploadPic`, form, { headers, signal })
      this.#check()
      return v.parse(PictureReply, reply.data).data
    } catch (error) {
      const failure = toFailure(error)
      logger.error(failure.message, error)
      throw failure
    }
  }

  async #askForPermit(file: File): Promise<unknown> {
    const { token } = await this.#getTokens()
    const request = { token, app_id: this.appId, file: file.name, init_id: 0, md5: '' }
    const headers = { token }
    const { data } = await mainHttp.post(`${UPLOADS}/getVodUploadToken`, request, { headers })
    return data
  }

  async #uploadVideo(file: File, permit: unknown, onProgress: (done: number) => void) {
    const { credentials, init_id, record_id } = v.parse(VideoToken, permit)
    const signature = credentials.token
    const { signal } = this.#ending
    const commit = await uploadToVideoService({ file, signature, onProgress, signal })
    this.#check()
    const name = `${init_id}_${file.name}`
    const saved = await mainHttp.post(`${UPLOADS}/saveVideo`, {
      app_id: this.appId,
      init_id,
      is_trans: 0,
      media_commit: JSON.stringify(commit),
      name,
      desc: name,
      media: '',
      record_id,
    })
    this.#check()
    if (saved.error !== 0) throw new Error(saved.msg)
    return v.parse(SavedVideo, saved.data)
  }

  async #getTokens() {
    const [token, jwtToken] = await Promise.all([login.getToken(), login.getJwtToken()])
    this.#check()
    return { token, jwtToken }
  }

  #check() {
    if (this.#ending.signal.aborted) throw new Error('The user has left')
  }
}

const VIDEO_FAILED = ERROR_CODE.MESSAGE_VIDEO_UPLOAD_FAIL

const toPictureFailure = (error: unknown) =>
  new UploadBizError(ERROR_CODE.MESSAGE_FILE_UPLOAD_FAIL, error)

/** An answer that tells of no picture is a refusal. */
const toCoverFailure = (cause: unknown) =>
  new Error(v.isValiError(cause) ? '上传首帧有误' : '上传首帧网络错误', { cause })

/** The whole name where it has no ending. */
const endingOf = (name: string) => name.slice(name.lastIndexOf('.') + 1).toLowerCase()

/** Whoever listens can't stop the upload. */
function report(message: MessageJsSdk, element: UploadedElement, done: number) {
  element.updatePercent(done)
  try {
    message.onProgress?.(done)
  } catch (error) {
    logger.error('回调函数运行时遇到错误，请检查接入侧代码', error)
  }
}
