import * as v from 'valibot'
import { httpins } from '../../webapi/httpins/httpins'

export interface VideoUpload {
  file: File
  /** Lets this one file in. */
  signature: string
  onProgress(done: number): void
  /** Ends it before its time. */
  signal: AbortSignal
}

/** Brings a video to the video service, and gives what that says of it. */
export async function uploadToVideoService(upload: VideoUpload): Promise<unknown> {
  const { VOD_UPLOAD_URL } = hostChannel.environment.config
  if (VOD_UPLOAD_URL) return uploadToPlatform(VOD_UPLOAD_URL, upload)
  const { file, signature, onProgress, signal } = upload
  const { default: TcVod } = await import('vod-js-sdk-v6')
  const uploader = new TcVod({ getSignature: async () => signature }).upload({ mediaFile: file })
  uploader.on('media_progress', ({ percent }: { percent: number }) => onProgress(percent))
  return new Promise((resolve, reject) => {
    const cancel = () => {
      uploader.cancel()
      // It says nothing of that itself.
      reject(signal.reason)
    }
    signal.addEventListener('abort', cancel)
    // The signal lasts as long as its user, and would keep every video that he has sent.
    const forget = () => signal.removeEventListener('abort', cancel)
    uploader.done().then(resolve, reject).finally(forget)
  })
}

const Reply = v.object({ error: v.literal(0), data: v.unknown() })

/** A local platform takes the place of the service. */
async function uploadToPlatform(address: string, upload: VideoUpload) {
  const { file, signature, onProgress, signal } = upload
  const form = new FormData()
  form.append('signature', signature)
  form.append('file', file)
  const reply = await httpins.post(address, form, {
    signal,
    onUploadProgress: ({ loaded, total }) => onProgress(total ? loaded / total : 0),
  })
  return v.parse(Reply, reply.data).data
}
