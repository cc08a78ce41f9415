import { useState } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import { TrackerExposure } from '../../analytics/TrackerExposure'
import { useCurrentSubChannelInfo } from '../../channels/current-channel'
import { isFirstExposure } from '../exposed-messages'
import type { MessageBodyProps } from '../message-bodies'
import { CLICKED, reportMessage, SHOWN } from '../message-dots'
import { messageListPort } from '../message-list-port'
import { MessageOrigin } from '../message-origin'
import brokenPicture from './broken-picture.svg'
import { MovingPicture } from './MovingPicture'
import styles from './media.module.css'
import {
  COVER_SIZE,
  calcImageBoxSize,
  commonChatStyle,
  commonVoiceStyle,
  type Size,
  toSize,
} from './picture-size'
import { UploadRing } from './UploadRing'
import { isLocal, usePicture } from './usePicture'

const PICTURE = { _m_type: '2' }

/** The reduced copy that lists show. */
const MEDIUM = 2

/** A box of other proportions than its picture is wrong: a phone's photo lies on its side in its file. */
const fits = (box: Size, picture: Size) =>
  Math.abs((box.width / box.height) * (picture.height / picture.width) - 1) < 0.05

/** A picture in a box that follows from the message, so that nothing moves while it loads. */
export function ImageMessage({
  message,
  firstChannelId,
  secondChannelId,
  origin,
}: MessageBodyProps) {
  const info = message.payload?.imageInfoArray?.find(({ type }) => type === MEDIUM)
  const isInVoice = isVoiceType(useCurrentSubChannelInfo().secondChannelType)
  const address = info?.imageUrl || info?.url || ''
  const isUploaded = !isLocal(address)
  const { shown, localSize, isBroken, onError } = usePicture(address)
  const [natural, setNatural] = useState<Size>()
  if (!info) return null

  const frame = isInVoice ? commonVoiceStyle : commonChatStyle
  const told = toSize(info.width, info.height) ?? localSize
  const known = natural && !(told && fits(told, natural)) ? natural : told
  const box = calcImageBoxSize(isBroken ? COVER_SIZE : (known ?? natural ?? COVER_SIZE), frame)
  const width = Math.min(box.width, frame.maxWidth)
  // A narrow list makes it smaller.
  const style = { width, aspectRatio: width / Math.min(box.height, frame.maxHeight) }
  const place = { firstChannelId, secondChannelId, id: message.ID }
  const open = () => {
    reportMessage(place, CLICKED, PICTURE)
    if (origin !== MessageOrigin.ToDoModal) messageListPort.showPicture(message.ID, origin)
  }
  return (
    <TrackerExposure
      exportCallback={() => {
        if (message.status !== 'unSend' && isFirstExposure(message.ID)) {
          reportMessage(place, SHOWN, PICTURE)
        }
      }}
    >
      <button
        type="button"
        aria-label="查看图片"
        aria-disabled={!isUploaded}
        className={styles.frame}
        onClick={(event) => {
          if (origin === MessageOrigin.TopPanel) event.stopPropagation()
          if (isUploaded) open()
        }}
      >
        {shown || isBroken ? (
          <MovingPicture
            // An own GIF stays until its video has come.
            isCovered={localSize !== undefined}
            src={isBroken ? brokenPicture : shown}
            className={styles.picture}
            style={style}
            onError={onError}
            onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
              if (!isBroken) setNatural(toSize(naturalWidth, naturalHeight))
            }}
          />
        ) : (
          <div style={style} />
        )}
        <UploadRing id={message.ID} />
      </button>
    </TrackerExposure>
  )
}
