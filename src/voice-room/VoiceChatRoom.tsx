import { useEffect } from 'react'
import { useCurrentVisitChannelID } from '../channels/visit/current-visit'
import { HintComponent, NewestHint } from '../chat/anchors/HintComponent'
import { ContentEditor } from '../chat/input/ContentEditor'
import { GuideForShare } from '../chat/input/GuideForShare'
import { MessageListView } from '../chat/MessageListView'
import { followPictures } from '../chat/room-pictures'
import { ImagePreview } from '../messages/viewer/ImagePreview'
import styles from './voice-room.module.css'

/** What has been written in the room since the user came. Whoever talks there can write as well. */
export function VoiceChatRoom() {
  const { firstChannelId, secondChannelId, isJoinedVoiceChannel } = useCurrentVisitChannelID()
  const room = { firstChannelId, secondChannelId }
  useEffect(() => followPictures(), [])
  return (
    <>
      <div id="channelTitleTip" className={styles.above}>
        <HintComponent {...room} />
      </div>
      <MessageListView {...room} />
      {isJoinedVoiceChannel && (
        <div id="channelBottomTip" className={styles.input}>
          <NewestHint {...room} />
          <ContentEditor {...room} />
          <GuideForShare {...room} />
        </div>
      )}
      <ImagePreview />
    </>
  )
}
