import { useEffect, useState } from 'react'
import { ConfirmDialog } from '../../components/ConfirmDialog/ConfirmDialog'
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
              <img src={address} alt="要发送的图片" />
            ) : (
              // biome-ignore lint/a11y/useMediaCaption: people send what they have filmed
              <video
                src={address}
                controls
                controlsList="nodownload noremoteplayback noplaybackrate"
                disablePictureInPicture
              />
            ))}
          {error && <p role="alert">{error}</p>}
        </div>
      }
    />
  )
}
