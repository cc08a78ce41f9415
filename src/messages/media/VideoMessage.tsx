import { useRef, useState } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import { TrackerExposure } from '../../analytics/TrackerExposure'
import { useCurrentSubChannelInfo } from '../../channels/current-channel'
import { ForeignPicture } from '../../components/ForeignPicture/ForeignPicture'
import { notify } from '../../components/ToastHost/notify'
import { useLockFn } from '../../timing/useLockFn'
import { isFirstExposure } from '../exposed-messages'
import type { MessageBodyProps } from '../message-bodies'
import { CLICKED, reportMessage, SHOWN } from '../message-dots'
import styles from './media.module.css'
import { PlayButton } from './PlayButton'
import { UploadRing } from './UploadRing'
import { getPosterUrl, getVideoUrl, startsPlaying } from './video-service'

const VIDEO = { _m_type: '3' }

/** A video, of which only a still loads before it is played. */
export function VideoMessage({ message, firstChannelId, secondChannelId }: MessageBodyProps) {
  const { videoId = '', videoUrl = '', snapshotUrl = '' } = message.payload ?? {}
  const isInVoice = isVoiceType(useCurrentSubChannelInfo().secondChannelType)
  const [isStarted, setStarted] = useState(false)
  const element = useRef<HTMLVideoElement>(null)
  const place = { firstChannelId, secondChannelId, id: message.ID }

  const play = useLockFn(async () => {
    const video = element.current
    const stored = videoId ? await getVideoUrl(videoId).catch(() => undefined) : undefined
    const address = stored || videoUrl
    if (!address || !video) {
      notify('info', '网络异常，请稍后再试')
      return
    }
    video.src = address
    setStarted(true)
    reportMessage(place, CLICKED, VIDEO)
    await video.play().catch(() => {})
  })
  return (
    <TrackerExposure
      exportCallback={() => {
        if (message.status !== 'unSend' && isFirstExposure(message.ID)) {
          reportMessage(place, SHOWN, VIDEO)
        }
      }}
    >
      <div className={styles.video} data-voice={isInVoice}>
        <ForeignPicture src={getPosterUrl(snapshotUrl) || undefined} alt="" draggable={false} />
        {/* biome-ignore lint/a11y/useMediaCaption: people send what they have filmed */}
        <video
          ref={element}
          preload="none"
          controls={isStarted}
          controlsList="noremoteplayback noplaybackrate"
          disablePictureInPicture
          onPlay={({ currentTarget }) => startsPlaying(currentTarget)}
        />
        {!isStarted && message.status !== 'unSend' && (
          <PlayButton
            onClick={(event) => {
              event.stopPropagation()
              play()
            }}
          />
        )}
        <UploadRing id={message.ID} />
      </div>
    </TrackerExposure>
  )
}
