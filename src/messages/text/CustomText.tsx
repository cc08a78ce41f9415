import * as v from 'valibot'
import { getSingleInstance } from '../../services/service-look-up'
import { openLink } from '../../text/links'
import { number, optional, text } from '../../values/foreign'
import { CommonIframeWrapperServices } from '../../window/common-iframe-wrapper-services'
import type { CloudCustomData } from '../custom-data'
import { MessageServices } from './message-services'
import type { TextMarks } from './parts'
import { TextPayloadArray } from './TextPayloadArray'
import styles from './TextPayloadArray.module.css'

/** A piece that the server has added to a text. */
const HyperTextItem = v.fallback(
  v.object({
    type: optional(number),
    /** 1: it begins a line. */
    newLine: optional(number),
    text: optional(text),
    webUrl: optional(text),
    openMode: optional(number),
    color: optional(text),
    firstChannelId: optional(text),
    secondChannelId: optional(text),
    secondChannelType: optional(text),
  }),
  {},
)

type HyperTextItem = v.InferOutput<typeof HyperTextItem>

const NORMAL_TEXT = 1
const LINK_TARGET_TEXT = 2
const SUB_CHANNEL_LINK = 3
const IN_BROWSER = 2

const HyperText = v.fallback(v.array(HyperTextItem), [])

/** The server adds a few words, which never fold. A sender could fill the list with his own. */
const MOST_PIECES = 30
const LONGEST_PIECE = 300

export const CustomText = ({ customMsg: { hyperTextArr } }: { customMsg: CloudCustomData }) =>
  v
    .parse(HyperText, hyperTextArr)
    .slice(0, MOST_PIECES)
    .map((item, index) => {
      const newLine = item.newLine ?? (item.type === LINK_TARGET_TEXT ? 1 : 0)
      return (
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces have no other name
        <span key={index}>
          {newLine === 1 && <br />}
          <Item item={item} />
        </span>
      )
    })

function Item({ item }: { item: HyperTextItem }) {
  switch (item.type) {
    case NORMAL_TEXT:
      return item.text && <Parsed text={item.text.slice(0, LONGEST_PIECE)} />
    case LINK_TARGET_TEXT:
      return <LinkTargetText {...item} />
    case SUB_CHANNEL_LINK:
      return item.secondChannelId && item.text && <SubChannelLink {...item} text={item.text} />
    default:
      return null
  }
}

function Parsed({ text, marks = {} }: { text: string; marks?: TextMarks }) {
  const parsed = getSingleInstance(MessageServices).getSwitchTextPayloadData(text, marks)
  return <TextPayloadArray array={parsed.texSwitchPayloadArray} />
}

function LinkTargetText({ text = '目标链接', webUrl, openMode, color }: HyperTextItem) {
  const open = () => {
    if (openMode === IN_BROWSER) openLink(webUrl)
    else getSingleInstance(CommonIframeWrapperServices).openIframeWrapper(webUrl)
  }
  return (
    <button type="button" className={styles.anchor} style={{ color }} onClick={open}>
      {text}
    </button>
  )
}

function SubChannelLink({ text, ...room }: HyperTextItem & { text: string }) {
  const target = {
    firstChannelId: room.firstChannelId ?? '',
    secondChannelId: room.secondChannelId ?? '',
    name: text,
    type: room.secondChannelType ?? '',
  }
  return <Parsed text={`#${text} `} marks={{ linkTargetTopic: [target] }} />
}
