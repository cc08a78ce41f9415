import type { ReactNode } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import { useRoomActivities } from '../../activities/useRoomActivities'
import { useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { PopupMenu } from '../../components/PopupMenu/PopupMenu'
import { notify } from '../../components/ToastHost/notify'
import { MSG_TYPE } from '../../im/element-numbers'
import { getStore } from '../../store/app-store'
import type { EmojiEntry } from '../../text/emojis'
import { getUnixTimestamp } from '../../text/times'
import { sleep } from '../../timing/sleep'
import { EmojiPanel } from '../emoji-panel/EmojiPanel'
import { type StickerKind, toStickerMessage } from '../stickers/sticker-message'
import type { FaceListEntry } from '../stickers/sticker-services'
import { useStickerLoading } from '../stickers/useStickers'
import { chooseFiles } from '../uploads/choose-files'
import { findFault, IMAGE_AND_VIDEO_UPLOAD_CONFIG, isImage } from '../uploads/file-checks'
import { explain } from '../uploads/upload-sticker'
import { reportInput } from './input-dots'
import type { ChatMessage, Room } from './send-message'
import { useToggle } from './useToggle'

interface InputToolsProps {
  room: Room
  isDisabled: boolean
  onEmoji: (emoji: EmojiEntry) => void
  onSend: (message: ChatMessage) => void
  /** Takes the place of the menu while there is a text. */
  sendButton: ReactNode
}

const EMOJI = '1'
const MENU = '2'
const UPLOAD = '3'

export const toFileMessage = (file: File): ChatMessage => ({
  type: isImage(file.type) ? MSG_TYPE.TIMImageElem : MSG_TYPE.TIMVideoFileElem,
  payload: { file },
  customData: {},
})

/** In slow mode one message is one file. */
function mayChooseMany(): boolean {
  const { slowSpeedModePlaceHolder, slowSpeedLimitTime } = getStore().getState().editorStore
  return !slowSpeedModePlaceHolder && slowSpeedLimitTime <= getUnixTimestamp()
}

/** What can be sent beside words. */
export function InputTools(props: InputToolsProps) {
  const { room, isDisabled, onEmoji, onSend, sendButton } = props
  useStickerLoading()
  const emojis = useToggle()
  const menu = useToggle()
  const isVoice = isVoiceType(useSecondChannelInfoByID(room.secondChannelId)?.secondChannelType)
  const activities = useRoomActivities(room, Boolean(menu.at) && !isVoice)

  const report = (_act_type: string) =>
    reportInput(room, '11010220200C', { _act_type, _refer: '1' })
  const sendSticker = async (sticker: FaceListEntry, kind: StickerKind) => {
    try {
      onSend(await toStickerMessage(sticker, kind, room.firstChannelId))
    } catch {
      notify('error', '网络异常，请稍后再试')
    }
  }
  const sendFiles = async () => {
    report(UPLOAD)
    const limits = { ...IMAGE_AND_VIDEO_UPLOAD_CONFIG, multiple: mayChooseMany() }
    const files = await chooseFiles(limits)
    if (!files) return
    const fault = findFault(files, limits)
    if (fault) {
      explain(fault)
      return
    }
    for (const file of files) {
      onSend(toFileMessage(file))
      // Twenty rows in one go would hold the page up.
      await sleep(0)
    }
  }
  return (
    <>
      <IconButton
        ref={emojis.button}
        label="表情"
        disabled={isDisabled}
        aria-expanded={emojis.at !== undefined}
        onClick={() => {
          emojis.toggle()
          report(EMOJI)
        }}
      >
        <Icon type="emoji" size={20} />
      </IconButton>
      {emojis.at && (
        <EmojiPanel
          at={emojis.at}
          button={emojis.button}
          room={room}
          onEmoji={onEmoji}
          onSticker={sendSticker}
          onClose={emojis.close}
        />
      )}
      {sendButton || (
        <IconButton
          ref={menu.button}
          label="更多"
          disabled={isDisabled}
          aria-expanded={menu.at !== undefined}
          onClick={() => {
            menu.toggle()
            report(MENU)
          }}
        >
          <Icon type="input-add" size={20} />
        </IconButton>
      )}
      {menu.at && !sendButton && (
        <PopupMenu
          at={menu.at}
          button={menu.button}
          label="更多"
          entries={[
            {
              key: 'files',
              label: '上传图片/视频',
              icon: 'img-upload',
              hint: '图片最大不超过10M,\n视频最大不超过100M',
              onClick: sendFiles,
            },
            ...(isVoice ? [] : activities),
          ]}
          onClose={menu.close}
        />
      )}
    </>
  )
}
