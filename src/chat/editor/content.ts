import { type Attrs, Fragment, Schema } from 'prosemirror-model'
import { EMOJI_CODES } from '../../text/emojis'
import { reverseEscapeChar } from '../../text/entities'
import styles from './Editor.module.css'

/** Whom or what a piece of the text names. It is taken in and deleted as a whole. */
export interface MentionChip {
  /** "@" before people, identity groups and everybody, "#" before a sub-channel. */
  prefix: '@' | '#'
  id: string
  /** May hold character references. */
  name: string
  channelNickname: string
  /** The first-level channel that it was picked in. */
  fid: string
  /** The type of what was picked, where it has one. */
  linktype: string
}

const CHIP: MentionChip = {
  prefix: '@',
  id: '',
  name: '',
  channelNickname: '',
  fid: '',
  linktype: '',
}

export const readChip = ({ attrs }: { attrs: Attrs }) => attrs as MentionChip

const shownText = ({ prefix, channelNickname, name }: MentionChip) =>
  prefix + reverseEscapeChar(channelNickname || name)

/** By default the arrow keys would select such a piece, and the next letter would replace it. */
const piece = { inline: true, group: 'inline', atom: true, selectable: false, draggable: false }

/** A text has no paragraphs: whoever reads it gets nothing but characters. */
export const schema = new Schema({
  nodes: {
    doc: { content: 'inline*' },
    text: { group: 'inline' },
    lineBreak: { ...piece, leafText: () => '\n', toDOM: () => ['br'] },
    emoji: {
      ...piece,
      attrs: { code: {} },
      leafText: ({ attrs }) => attrs.code,
      toDOM: ({ attrs: { code } }) => [
        'img',
        {
          src: EMOJI_CODES.get(code)?.src,
          alt: code,
          class: styles.emoji,
          draggable: 'false',
          // Where the text ends with a piece that isn't editable, the browser can't put the caret.
          contenteditable: 'inherit',
        },
      ],
    },
    chip: {
      ...piece,
      attrs: Object.fromEntries(
        Object.entries(CHIP).map(([name, value]) => [name, { default: value }]),
      ),
      leafText: (node) => shownText(readChip(node)),
      toDOM: (node) => ['span', { class: styles.chip }, shownText(readChip(node))],
    },
  },
})

/** The text as it is sent. */
export const getDomText = ({ content }: { content: Fragment }): string =>
  content.textBetween(0, content.size)

/** What a plain text stands for: its emoji codes become pictures, nothing else is more than text. */
export function toContent(text: string): Fragment {
  const pieces = text.split(/(\n|\[[^[\]\n]+\])/)
  return Fragment.from(
    pieces.flatMap((value) => {
      if (value === '\n') return schema.node('lineBreak')
      if (EMOJI_CODES.has(value)) return schema.node('emoji', { code: value })
      return value ? schema.text(value) : []
    }),
  )
}

/** A chip and the blank that ends it. */
export const toChip = (chip: Partial<MentionChip>): Fragment =>
  Fragment.from([schema.node('chip', { ...CHIP, ...chip }), schema.text(' ')])
