import 'prosemirror-view/style/prosemirror.css'
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react'
import { useCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { notify } from '../../components/ToastHost/notify'
import { type EmojiEntry, emojiCode } from '../../text/emojis'
import { Mentions } from '../mentions/Mentions'
import type { MentionListHandle } from '../mentions/useMentionList'
import type { MentionedRobot } from '../robots/commands'
import type { RobotCommand } from '../robots/robots'
import { type MentionChip, toChip, toContent } from './content'
import styles from './Editor.module.css'
import { type EditorValue, getEditorValue, type ReplyContext } from './editor-value'
import { EditorSurface, type MentionTrigger, TEXT_INPUT_MAX_LENGTH } from './surface'

export interface EditorHandle {
  /** Sends the text as Enter does, and waits for the next one. */
  send: () => void
  focus: () => void
  hasFocus: () => boolean
  /** Begins the text anew, with a mention. */
  begin: (chip: Partial<MentionChip>, text: string) => void
  /** Puts a mention in the caret's place; that of a robot offers what he can be told. */
  insertChip: (chip: Partial<MentionChip>, robot?: MentionedRobot) => void
  insertEmoji: (emoji: EmojiEntry) => void
}

interface EditorProps {
  ref: Ref<EditorHandle>
  placeholder: string
  /** The message that the text answers. */
  reply: ReplyContext
  /** Until then the text stays here, where its user sees that it hasn't left. */
  whenReady: () => Promise<unknown>
  onSend: (value: EditorValue) => void
  setSendBtnVisible: (hasContent: boolean) => void
  /** Hears of pasted files. */
  handleMetaPaste?: (event: ClipboardEvent) => void
}

/** Where the user writes. Each room has an editor of its own, so nothing is carried over. */
export function Editor({ ref, placeholder, reply, ...events }: EditorProps) {
  const firstChannelId = useCurrentVisitChannelID('firstChannelId')
  const place = useRef<HTMLDivElement>(null)
  const surface = useRef<EditorSurface>(null)
  const [hasContent, setHasContent] = useState(false)
  const [trigger, setTrigger] = useState<MentionTrigger>()
  const mentions = useRef<MentionListHandle>(null)

  const onChange = useEffectEvent((hasContent: boolean) => {
    setHasContent(hasContent)
    events.setSendBtnVisible(hasContent)
  })
  const onMetaPaste = useEffectEvent((event: ClipboardEvent) => events.handleMetaPaste?.(event))
  const deliver = useEffectEvent((written: EditorSurface) => {
    const value = getEditorValue(written.content, reply)
    if (!value.payload.text.trim()) {
      notify('info', '不能发送空消息')
      return
    }
    written.clear()
    events.onSend(value)
  })
  const send = useEffectEvent(async () => {
    const written = surface.current?.content
    await events.whenReady()
    // Whoever has gone on writing meanwhile says himself when he is done.
    if (surface.current && written?.eq(surface.current.content)) deliver(surface.current)
  })
  const onEnter = useEffectEvent(() => {
    if (surface.current?.content.content.size) send()
  })

  useEffect(() => {
    if (!place.current) return
    const created = new EditorSurface(place.current, '消息', {
      onChange: (hasContent) => onChange(hasContent),
      onEnter: () => onEnter(),
      onTooLong: () => notify('warning', `单次最多输入${TEXT_INPUT_MAX_LENGTH}个字符`),
      onMetaPaste: (event) => onMetaPaste(event),
      onTrigger: setTrigger,
      onKey: (event) => mentions.current?.takesKey(event) ?? false,
    })
    surface.current = created
    return () => {
      surface.current = null
      created.destroy()
    }
  }, [])

  const newChip = (chip: Partial<MentionChip>) => toChip({ fid: String(firstChannelId), ...chip })
  /** Without one that is written, only the "/" that asked for it goes. */
  const writeCommand = (command?: RobotCommand) => {
    if (!trigger?.robot) surface.current?.clear()
    surface.current?.endTrigger()
    if (!command) return
    const { name = '', targetRobot } = command
    const robot = { id: targetRobot?.hashUid ?? '', name: targetRobot?.nickname ?? '' }
    const text = toContent(name)
    surface.current?.insert(trigger?.robot ? text : newChip(robot).append(text))
  }
  useImperativeHandle(ref, () => ({
    send() {
      send()
      surface.current?.focus()
    },
    focus: () => surface.current?.focus(),
    hasFocus: () => surface.current?.element === document.activeElement,
    begin(chip, text) {
      surface.current?.clear()
      surface.current?.insert(newChip(chip).append(toContent(text)))
    },
    insertChip: (chip, robot) => surface.current?.mention(newChip(chip), robot),
    insertEmoji: (emoji) => surface.current?.type(toContent(emojiCode(emoji))),
  }))

  return (
    <>
      <div className={styles.editor}>
        {!hasContent && <span className={styles.placeholder}>{placeholder}</span>}
        <div ref={place} />
      </div>
      {trigger && (
        <Mentions
          ref={mentions}
          trigger={trigger}
          onPick={(chip, robot) => surface.current?.mention(newChip(chip), robot)}
          onCommand={writeCommand}
          onSend={send}
          onEnd={() => surface.current?.endTrigger()}
        />
      )}
    </>
  )
}
