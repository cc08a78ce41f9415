import { useEffect, useRef, useState } from 'react'
import { ConfirmDialog } from '../../components/ConfirmDialog/ConfirmDialog'
import { ForeignPicture } from '../../components/ForeignPicture/ForeignPicture'
import { PlayButton } from '../../messages/media/PlayButton'
import { startsPlaying } from '../../messages/media/video-service'
import { checkPasted, isImage } from './file-checks'
import styles from './UploadPreviewModal.module.css'

interface UploadPreviewModalProps {
  file: File
  onSend: (file: File) => void
  onClose: () => void
}

/** Shows a pasted file before it is sent. */
export function UploadPreviewModal({ file, onSend, onClose }: UploadPreviewModalProps) {
  const [address, setAddress] = useState('')
  useEffect(() => {
    const created = URL.createObjectURL(file)
    setAddress(created)
    return () => URL.revokeObjectURL(created)
  }, [file])
  const { error = '' } = checkPasted(file) ?? {}
  return (
    <ConfirmDialog
      title="发送图片"
      width={420}
      okText={error ? '我知道了' : '发送'}
      noCancel={Boolean(error)}
      onOk={() => {
        if (!error) onSend(file)
      }}
      onClose={onClose}
      content={
        <div className={styles.preview}>
          {address &&
            (isImage(file.type) ? (
              <ForeignPicture src={address} alt="要发送的图片" />
            ) : (
              <PreviewVideo src={address} />
            ))}
          {error && <p role="alert">{error}</p>}
        </div>
      }
    />
  )
}

function PreviewVideo({ src }: { src: string }) {
  const video = useRef<HTMLVideoElement>(null)
  const [isStarted, setStarted] = useState(false)
  return (
    <div className={styles.video}>
      {/* biome-ignore lint/a11y/useMediaCaption: people send what they have filmed */}
      <video
        ref={video}
        src={src}
        controls={isStarted}
        controlsList="nodownload noremoteplayback noplaybackrate"
        disablePictureInPicture
        onPlay={({ currentTarget }) => startsPlaying(currentTarget)}
      />
      {!isStarted && (
        <PlayButton
          onClick={() => {
            setStarted(true)
            video.current?.play().catch(() => {})
          }}
        />
      )}
    </div>
  )
}
