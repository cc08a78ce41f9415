import { type ChangeEvent, useEffect, useRef, useState } from 'react'
import type {} from '#bridge/globals'
import { LatestLoad } from '../../services/latest-load'
import { sleep } from '../../timing/sleep'
import { userHttp } from '../../webapi/http'
import { Button } from '../Button/Button'
import { Icon } from '../Icon/Icon'
import { Image } from '../Image/Image'
import { Spin } from '../Spin/Spin'
import { notify } from '../ToastHost/notify'
import styles from './ChannelImageUpload.module.css'

interface ChannelImageUploadProps {
  /** The picture's address. */
  value?: string | undefined
  onChange: (address: string) => void
  onUploading?: (isUploading: boolean) => void
  /** What the picture is for, as the server calls it. */
  source: string
  mode?: 'default' | 'simple'
  /** The proportions of the picture, and the size that is recommended. */
  fileWidth?: number
  fileHeight?: number
  /** In megabytes. */
  fileSize?: number
  accept?: string
  fileSelectorText?: string
}

const HEIGHTS = { default: 80, simple: 120 }
const PATIENCE = 180_000

/** A picture of a channel: chosen from this computer, cropped and uploaded. */
export function ChannelImageUpload({
  value,
  onChange,
  onUploading,
  source,
  mode = 'default',
  fileWidth = 80,
  fileHeight = 80,
  fileSize = 5,
  accept = '.png,.jpg,.jpeg,.webp',
  fileSelectorText = '修改图片',
}: ChannelImageUploadProps) {
  const chooser = useRef<HTMLInputElement>(null)
  const [uploading, setUploading] = useState<string>()
  const [uploads] = useState(() => new LatestLoad())
  useEffect(() => () => uploads.end(), [uploads])

  async function take({ target }: ChangeEvent<HTMLInputElement>) {
    const [file] = target.files ?? []
    // Or the same file could not be chosen again.
    target.value = ''
    const fault = findFault(file, accept, fileSize)
    if (!file || fault) {
      notify('info', fault)
      return
    }
    const cropped = await crop(file, fileWidth, fileHeight).catch(() => undefined)
    // Its place closed meanwhile.
    if (!chooser.current) return
    if (cropped === undefined) notify('error', UNREADABLE)
    if (cropped) await show(file, cropped)
  }

  async function show(file: File, cropped: Blob) {
    const isWanted = uploads.start()
    const preview = URL.createObjectURL(cropped)
    setUploading(preview)
    onUploading?.(true)
    const { address, failure } = await upload(cropped, file.name, source)
    if (isWanted()) {
      if (address) onChange(address)
      else notify('error', failure)
      onUploading?.(false)
      // The picture comes from the server before this one goes.
      await sleep(100)
    }
    if (isWanted()) setUploading(undefined)
    URL.revokeObjectURL(preview)
  }

  const choose = () => chooser.current?.click()
  const height = HEIGHTS[mode]
  const shown = uploading ?? value
  return (
    <div className={styles.upload}>
      <div className={styles.row}>
        <button
          type="button"
          aria-label={fileSelectorText}
          className={styles.picture}
          style={{ height, width: (height * fileWidth) / fileHeight }}
          onClick={choose}
        >
          {shown ? (
            <Spin show={uploading !== undefined} containerClassName={styles.preview}>
              <Image src={shown} />
            </Spin>
          ) : (
            <Icon type="add_picture" size={24} />
          )}
        </button>
        {value && (
          <Button typeColor={2} onClick={choose}>
            {fileSelectorText}
          </Button>
        )}
      </div>
      <p className={styles.hint}>
        建议尺寸为{fileWidth}*{fileHeight},最大不超过{fileSize}M
      </p>
      <input ref={chooser} type="file" accept={accept} hidden onChange={take} />
    </div>
  )
}

const UNREADABLE = '图片无法读取，请重新选择'

function findFault(file: File | undefined, accept: string, fileSize: number): string {
  if (!file) return '请选择一个图片'
  const kind = file.type.replace('image/', '.')
  if (accept && !accept.split(',').includes(kind)) return `请上传后缀为"${accept}"的图片`
  return file.size >= fileSize * 1024 * 1024 ? `图片最大不能超过${fileSize}M` : ''
}

/** Gives null when the user thinks better of it. */
async function crop(file: File, width: number, height: number): Promise<Blob | null> {
  const imageData = await new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = reject
    reader.readAsDataURL(file)
  })
  const { payload } = await api.openImageCropper({ imageData, width, height, imageType: file.type })
  return payload.imageData ? (await fetch(payload.imageData)).blob() : null
}

async function upload(picture: Blob, name: string, source: string) {
  const file = new File([picture], name.replace('.webp', '.jpeg') || 'file.unknown', {
    type: picture.type,
  })
  const reply = await userHttp
    .post<{ original?: string }>(
      '/japi/channel/pc/common/upload/uploadImageAndCheckSync',
      { file },
      { params: { source }, dataType: 'form-multipart', timeout: PATIENCE },
    )
    .catch(() => undefined)
  const address = reply?.error === 0 ? reply.data?.original : undefined
  const failure = reply ? reply.msg || '上传失败, 请稍候再试' : '上传失败'
  return { address, failure }
}
