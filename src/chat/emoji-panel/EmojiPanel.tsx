import { type ReactNode, type RefObject, useEffect, useState } from 'react'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { Empty } from '../../components/Empty/Empty'
import { ForeignPicture } from '../../components/ForeignPicture/ForeignPicture'
import { Icon } from '../../components/Icon/Icon'
import { Image } from '../../components/Image/Image'
import { Popup, type PopupPlace } from '../../components/Popup/Popup'
import { Spin } from '../../components/Spin/Spin'
import { useService } from '../../services/service-look-up'
import { type EmojiEntry, LOCAL_ARRAY_EMOJIS, LOCAL_ARRAY_ZVEMOJIS } from '../../text/emojis'
import { reportInput, typeOfRoom } from '../input/input-dots'
import type { Room } from '../input/send-message'
import type { StickerKind } from '../stickers/sticker-message'
import { type FaceListEntry, StickerServices } from '../stickers/sticker-services'
import { useStickers } from '../stickers/useStickers'
import { uploadSticker } from '../uploads/upload-sticker'
import styles from './EmojiPanel.module.css'
import { addRecentEmoji, type EmojiKind, readRecentEmojis } from './recent-emojis'

interface EmojiPanelProps {
  at: PopupPlace
  button: RefObject<HTMLElement | null>
  room: Room
  onEmoji: (emoji: EmojiEntry) => void
  onSticker: (sticker: FaceListEntry, kind: StickerKind) => void
  onClose: () => void
}

interface Tab {
  key: string
  title: string
  face: ReactNode
  /** What analytics hear when it is opened. */
  shown?: Record<string, string>
}

const [brandTab = { src: '' }] = LOCAL_ARRAY_ZVEMOJIS.filter(({ id }) => id === '125')

const TAB_DELAY = 1500

const CODE = '110102202009'
const BUILT_IN = '1'
const COLLECTED = '2'
const DELETES = '3'
const ADDS = '4'

const SYSTEM_EMOJI_IDS = LOCAL_ARRAY_EMOJIS.map(({ id }) => id).join()

/** It is counted under two types. */
function reportShown(room: Room, ext: Record<string, string>) {
  for (const type of [1, 3]) reportInput(room, CODE, ext, { type })
}

/** Emoji for the text, and stickers that are sent at once. */
export function EmojiPanel(props: EmojiPanelProps) {
  const { at, button, room, onEmoji, onSticker, onClose } = props
  const { collected, channels } = useStickers()
  const [tab, setTab] = useState('zvemojis')
  const report = (ext: Record<string, string>) => reportInput(room, CODE, ext)
  const { firstChannelId, secondChannelId } = room
  useEffect(() => {
    reportShown({ firstChannelId, secondChannelId }, { _com_type: BUILT_IN })
  }, [firstChannelId, secondChannelId])

  const chooseEmoji = (emoji: EmojiEntry, kind: EmojiKind) => {
    addRecentEmoji(kind, emoji)
    if (kind === 'emoji') report({ _emoji_id: emoji.id, _channel_type: typeOfRoom(room) })
    onEmoji(emoji)
    onClose()
  }
  const chooseSticker = (sticker: FaceListEntry, kind: StickerKind) => {
    onSticker(sticker, kind)
    onClose()
  }
  const channel = channels.find(({ firstChannelId: id }) => tab === `channel-${id}`)
  const tabs: Tab[] = [
    { key: 'zvemojis', title: 'Zerva通用表情', face: <img src={brandTab.src} alt="" /> },
    {
      key: 'sys',
      title: '通用表情',
      face: <Icon type="emoji" size={20} />,
      shown: { _com_type: BUILT_IN, _emoji_id: SYSTEM_EMOJI_IDS },
    },
    {
      key: 'collect',
      title: '已添加的表情',
      face: <Icon type="star" size={20} />,
      shown: { _com_type: COLLECTED },
    },
    ...channels.map(({ firstChannelId: id, channelName: title, headUrl }) => ({
      key: `channel-${id}`,
      title,
      face: <Image src={headUrl} alt="" />,
      shown: { _com_type: `${id}` },
    })),
  ]
  return (
    <Popup
      at={at}
      button={button}
      role="dialog"
      label="表情"
      className={styles.panel}
      onClose={onClose}
    >
      <div className={styles.content} key={tab}>
        {tab === 'zvemojis' && <EmojiSet kind="zvemoji" onSelect={chooseEmoji} />}
        {tab === 'sys' && <EmojiSet kind="emoji" onSelect={chooseEmoji} />}
        {tab === 'collect' && (
          <Collected
            stickers={collected}
            room={room}
            onDots={report}
            onSelect={(sticker) => chooseSticker(sticker, 'collect')}
          />
        )}
        {channel && (
          <StickerGrid
            stickers={channel.channelFaceList}
            onSelect={(sticker) => chooseSticker(sticker, 'channel')}
          />
        )}
      </div>
      <div className={styles.tabs} role="tablist">
        {tabs.map(({ key, title, face, shown }) => (
          <button
            key={key}
            data-hint={title}
            data-hint-placement="top"
            data-hint-delay={TAB_DELAY}
            type="button"
            role="tab"
            aria-label={title}
            aria-selected={key === tab}
            className={styles.tab}
            onClick={() => {
              setTab(key)
              if (shown) reportShown(room, shown)
            }}
          >
            {face}
          </button>
        ))}
      </div>
    </Popup>
  )
}

interface EmojiSetProps {
  kind: EmojiKind
  onSelect: (emoji: EmojiEntry, kind: EmojiKind) => void
}

function EmojiSet({ kind, onSelect }: EmojiSetProps) {
  const [recent] = useState(() => readRecentEmojis(kind))
  const all = kind === 'zvemoji' ? LOCAL_ARRAY_ZVEMOJIS : LOCAL_ARRAY_EMOJIS
  const draw = (emojis: readonly EmojiEntry[]) => (
    <div className={styles.emojis}>
      {emojis.map((emoji) => (
        <button
          key={emoji.id}
          type="button"
          data-hint={emoji.alt}
          aria-label={emoji.alt}
          className={styles.choice}
          onClick={() => onSelect(emoji, kind)}
        >
          <img src={emoji.src} alt="" draggable={false} />
        </button>
      ))}
    </div>
  )
  return (
    <>
      {recent.length > 0 && (
        <>
          <Heading>最近使用</Heading>
          {draw(recent)}
        </>
      )}
      <Heading>所有表情</Heading>
      {draw(all)}
    </>
  )
}

const Heading = ({ children }: { children: ReactNode }) => (
  <h3 className={styles.heading}>{children}</h3>
)

interface StickerGridProps {
  stickers: readonly FaceListEntry[]
  onSelect: (sticker: FaceListEntry) => void
  onDelete?: (sticker: FaceListEntry) => void
}

function StickerGrid({ stickers, onSelect, onDelete }: StickerGridProps) {
  if (stickers.length === 0) return <Empty />
  return (
    <div className={styles.stickers}>
      {stickers.map((sticker) => (
        <div key={sticker.id} className={styles.sticker}>
          <button
            type="button"
            aria-label="发送表情"
            className={styles.choice}
            onClick={() => onSelect(sticker)}
          >
            <ForeignPicture
              src={sticker.thumbUrl || sticker.picUrl}
              alt=""
              loading="lazy"
              draggable={false}
            />
          </button>
          {onDelete && (
            <button
              type="button"
              aria-label="删除表情"
              className={styles.delete}
              onClick={() => onDelete(sticker)}
            >
              <Icon type="close" size={10} />
            </button>
          )}
        </div>
      ))}
    </div>
  )
}

interface CollectedProps {
  stickers: readonly FaceListEntry[]
  room: Room
  onSelect: (sticker: FaceListEntry) => void
  onDots: (ext: Record<string, string>) => void
}

function Collected({ stickers, onSelect, onDots }: CollectedProps) {
  const services = useService(StickerServices)
  const [isBusy, setBusy] = useState(false)
  const whileBusy = async (work: () => Promise<unknown>) => {
    setBusy(true)
    await work()
    setBusy(false)
  }
  const remove = async ({ id }: FaceListEntry) => {
    onDots({ _com_type: DELETES })
    const answer = await ask({ title: '提示', content: '确认要删除该表情吗?', isDangerous: true })
    if (answer === 'ok') await whileBusy(() => services.deleteCollectEmoticon(id))
  }
  return (
    <Spin show={isBusy}>
      <div className={styles.bar}>
        <Heading>已添加的表情</Heading>
        <button
          type="button"
          className={styles.upload}
          onClick={() => {
            onDots({ _com_type: ADDS })
            uploadSticker(whileBusy)
          }}
        >
          本地上传
        </button>
      </div>
      <StickerGrid stickers={stickers} onSelect={onSelect} onDelete={remove} />
    </Spin>
  )
}
