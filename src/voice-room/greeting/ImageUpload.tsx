import { type ChangeEvent, useEffect, useRef, useState } from 'react'
import { ForeignPicture } from '../../components/ForeignPicture/ForeignPicture'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { Spin } from '../../components/Spin/Spin'
import { notify } from '../../components/ToastHost/notify'
import { LatestLoad } from '../../services/latest-load'
import styles from './greeting.module.css'
import { type RoomProps, uploadPicture } from './greeting-requests'

interface ImageUploadProps extends RoomProps {
  /** The picture's address; empty without one. */
  url: string
  idx: 1 | 2
  disabled: boolean
  onChange: (idx: 1 | 2, url: string) => void
}

/** The server decides what it takes. */
export function ImageUpload({ url, idx, disabled, onChange, ...room }: ImageUploadProps) {
  const chooser = useRef<HTMLInputElement>(null)
  const [isUploading, setUploading] = useState(false)
  const [uploads] = useState(() => new LatestLoad())
  useEffect(() => () => uploads.end(), [uploads])

  async function take({ target }: ChangeEvent<HTMLInputElement>) {
    const [file] = target.files ?? []
    // Or the same file could not be chosen again.
    target.value = ''
    if (!file) return
    const isWanted = uploads.start()
    setUploading(true)
    const reply = await uploadPicture(room, file)
    if (!isWanted()) return
    setUploading(false)
    if (reply?.error === 0 && reply.data?.url) onChange(idx, reply.data.url)
    else notify('info', reply?.msg || '网络繁忙')
  }

  return (
    <Spin show={isUploading} containerClassName={styles.picture}>
      <button
        type="button"
        className={styles.choose}
        aria-label={`上传图片${idx}`}
        disabled={disabled}
        onClick={() => chooser.current?.click()}
      >
        {url ? (
          <ForeignPicture src={url} alt="" draggable={false} />
        ) : (
          <>
            <Icon type="img-upload" size={24} />
            上传图片
            <small>支持jpg、png、gif，最大不超过10M</small>
          </>
        )}
      </button>
      {url && !disabled && (
        <IconButton
          label={`移除图片${idx}`}
          className={styles.remove ?? ''}
          onClick={() => onChange(idx, '')}
        >
          <Icon type="close" size={14} />
        </IconButton>
      )}
      <input ref={chooser} type="file" accept="image/*" hidden onChange={take} />
    </Spin>
  )
}
