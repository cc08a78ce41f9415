import { ForeignPicture } from '../../components/ForeignPicture/ForeignPicture'
import type { MessageBodyProps } from '../message-bodies'
import brokenPicture from './broken-picture.svg'
import styles from './media.module.css'
import { removeFacePath } from './picture-address'
import { COVER_SIZE, calcFaceSize, stickerBox, toSize } from './picture-size'
import { readSticker } from './sticker'
import { usePicture } from './usePicture'

export function FaceMessage({ message }: MessageBodyProps) {
  const { url = '', width, height } = readSticker(message)
  const { shown, isBroken, onError } = usePicture(removeFacePath(url))
  const isMissing = isBroken || !shown
  const size = calcFaceSize(
    (isMissing ? undefined : toSize(width, height)) ??
      (isMissing ? COVER_SIZE : { width: stickerBox.maxWidth, height: stickerBox.maxHeight }),
  )
  return (
    <div className={styles.sticker} style={size}>
      <ForeignPicture
        src={isMissing ? brokenPicture : shown}
        alt="表情"
        loading="lazy"
        decoding="async"
        draggable={false}
        onError={onError}
      />
    </div>
  )
}
