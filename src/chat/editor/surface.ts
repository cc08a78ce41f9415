import { isEqual } from 'es-toolkit'
import { closeHistory, history, isHistoryTransaction, redo, undo } from 'prosemirror-history'
import { keymap } from 'prosemirror-keymap'
import type { Fragment, Node } from 'prosemirror-model'
import { type Command, EditorState, Selection, type Transaction } from 'prosemirror-state'
import { EditorView } from 'prosemirror-view'
import type { MentionedRobot } from '../robots/commands'
import { getDomText, schema, toContent } from './content'

export const TEXT_INPUT_MAX_LENGTH = 1000

/** Kept free above and below the caret, in pixels. */
const LINE_MARGIN = 14

interface SurfaceEvents {
  onChange: (hasContent: boolean) => void
  onEnter: () => void
  /** What was written last is gone again, because the text had become too long. */
  onTooLong: () => void
  /** Something else than text was pasted. */
  onMetaPaste: (event: ClipboardEvent) => void
  /** A list is wanted, or no longer. */
  onTrigger: (trigger: MentionTrigger | undefined) => void
  /** Whether the key was meant for that list. */
  onKey: (event: KeyboardEvent) => boolean
}

/** What asks for a list. */
export interface MentionTrigger {
  /** "@" and "#" for names; "/" for commands of robots, of this one after his mention. */
  character: '@' | '#' | '/'
  robot?: MentionedRobot | undefined
  /** Typed behind the character to find a name. */
  search: string
}

type Trigger =
  /** Where the character stands. */
  | { character: '@' | '#'; from: number }
  /** The text that wants a command. Another one doesn't. */
  | { character: '/'; text: Node; robot?: MentionedRobot }

const isTriggerCharacter = (text: string): text is '@' | '#' => text === '@' || text === '#'

/** What is put in by the application isn't held to the limit. */
const INSERTED = 'inserted'
/** Pasted text asks for nothing. */
const PUT = 'put'

const breakLine: Command = (state, dispatch) => {
  dispatch?.(state.tr.replaceSelectionWith(schema.node('lineBreak')).scrollIntoView())
  return true
}

/** The browser would make the text bold. */
const ignore: Command = () => true

/** The editable text of the input bar. */
export class EditorSurface {
  readonly #view: EditorView
  readonly #events: SurfaceEvents
  readonly #plugins
  /** As it was before what is being written: a text that becomes too long goes back to it. */
  #accepted: EditorState
  #trigger: Trigger | undefined
  #toldTrigger: MentionTrigger | undefined

  constructor(place: HTMLElement, label: string, events: SurfaceEvents) {
    this.#events = events
    const enter: Command = () => {
      events.onEnter()
      return true
    }
    this.#plugins = [
      history(),
      keymap({
        Enter: enter,
        'Shift-Enter': breakLine,
        'Mod-z': undo,
        'Mod-y': redo,
        'Shift-Mod-z': redo,
        'Mod-b': ignore,
        'Mod-i': ignore,
        'Mod-u': ignore,
      }),
    ]
    this.#accepted = this.#empty()
    this.#view = new EditorView(place, {
      state: this.#accepted,
      attributes: {
        role: 'textbox',
        'aria-multiline': 'true',
        'aria-label': label,
        autocapitalize: 'off',
        spellcheck: 'false',
      },
      dispatchTransaction: (transaction) => this.#dispatch(transaction),
      clipboardTextSerializer: getDomText,
      // The first and the last line show with the space around the text.
      scrollThreshold: LINE_MARGIN,
      scrollMargin: LINE_MARGIN,
      // An input method needs the same keys to choose a word.
      handleKeyDown: (_, event) => !event.isComposing && events.onKey(event),
      handleDOMEvents: {
        // The library would take Escape from whatever else waits for it.
        keydown: (_, event) => {
          if (event.key !== 'Escape' || event.isComposing) return false
          if (events.onKey(event)) event.preventDefault()
          return true
        },
        // The library would read them as HTML first, which takes long and may hold anything.
        paste: (_, event) => this.#paste(event),
        drop: (_, event) => {
          event.preventDefault()
          return true
        },
        compositionend: () => {
          // The last letters may arrive while the composition still counts as running.
          setTimeout(() => this.#endComposition())
          return false
        },
      },
    })
  }

  get content(): Node {
    return this.#view.state.doc
  }

  get element(): HTMLElement {
    return this.#view.dom
  }

  focus(): void {
    this.#view.focus()
  }

  /** Puts content of the application in the selection's place. */
  insert(content: Fragment): void {
    this.#view.dispatch(this.#replaceSelection(content).setMeta(INSERTED, true))
    this.focus()
  }

  /** Puts a name in the place of what was typed to find it. A robot then wants to be told something. */
  mention(content: Fragment, robot?: MentionedRobot): void {
    const { selection, tr } = this.#view.state
    if (this.#trigger && 'from' in this.#trigger) {
      this.#view.dispatch(tr.delete(this.#trigger.from, selection.head).setMeta(INSERTED, true))
    }
    this.endTrigger()
    this.insert(content)
    if (!robot) return
    this.#trigger = { character: '/', text: this.content, robot }
    this.#tellTrigger(this.#view.state)
  }

  endTrigger(): void {
    this.#trigger = undefined
    this.#tellTrigger(this.#view.state)
  }

  /** Puts content in the selection's place as if it had been typed. */
  type(content: Fragment): void {
    this.#view.dispatch(this.#replaceSelection(content).setMeta(PUT, true))
    this.focus()
  }

  /** Begins a new text: undoing doesn't bring the old one back. */
  clear(): void {
    this.#show(this.#empty())
    this.endTrigger()
  }

  destroy(): void {
    this.#view.destroy()
  }

  #empty(): EditorState {
    return EditorState.create({ schema, plugins: this.#plugins })
  }

  #replaceSelection(content: Fragment): Transaction {
    const tr = closeHistory(this.#view.state.tr)
    const { from, to } = tr.selection
    tr.replaceWith(from, to, content)
    return tr.setSelection(Selection.near(tr.doc.resolve(from + content.size))).scrollIntoView()
  }

  #dispatch(transaction: Transaction): void {
    const next = this.#view.state.apply(transaction)
    const isInput = !transaction.getMeta(INSERTED) && !isHistoryTransaction(transaction)
    if (isInput && this.#view.composing) this.#draw(next)
    else if (isInput && this.#isTooLong(next)) {
      this.#refuse()
      this.endTrigger()
      return
    } else this.#show(next)
    this.#followTrigger(transaction, next, isInput && !transaction.getMeta(PUT))
  }

  #followTrigger(transaction: Transaction, { doc, selection }: EditorState, isTyped: boolean) {
    const caret = selection.head
    const last = doc.textBetween(Math.max(caret - 1, 0), caret)
    const hasGrown = doc.content.size > transaction.before.content.size
    if (isTyped && hasGrown && isTriggerCharacter(last)) {
      this.#trigger = { character: last, from: caret - 1 }
    } else if (isTyped && hasGrown && getDomText(doc) === '/') {
      this.#trigger = { character: '/', text: doc }
    } else if (this.#trigger?.character === '/') {
      if (!this.#trigger.text.eq(doc)) this.#trigger = undefined
    } else if (this.#trigger) {
      const { character } = this.#trigger
      const from = transaction.mapping.map(this.#trigger.from)
      const stands = caret > from && doc.textBetween(from, from + 1) === character
      this.#trigger = stands ? { character, from } : undefined
    }
    this.#tellTrigger(this.#view.state)
  }

  #tellTrigger({ doc, selection }: EditorState): void {
    // The letters of a word that is still being chosen find nobody.
    if (this.#trigger && this.#toldTrigger && this.#view.composing) return
    const next = this.#trigger && {
      character: this.#trigger.character,
      ...('from' in this.#trigger
        ? { search: doc.textBetween(this.#trigger.from + 1, selection.head) }
        : { search: '', robot: this.#trigger.robot }),
    }
    if (isEqual(next, this.#toldTrigger)) return
    this.#toldTrigger = next
    this.#events.onTrigger(next)
  }

  #show(state: EditorState): void {
    this.#accepted = state
    this.#draw(state)
  }

  #draw(state: EditorState): void {
    this.#view.updateState(state)
    this.#events.onChange(state.doc.content.size > 0)
  }

  #isTooLong({ doc }: EditorState): boolean {
    const { length } = getDomText(doc)
    return length > TEXT_INPUT_MAX_LENGTH && length > getDomText(this.#accepted.doc).length
  }

  #refuse(): void {
    this.#draw(this.#accepted)
    this.#events.onTooLong()
  }

  #endComposition(): void {
    if (this.#view.isDestroyed || this.#view.composing) return
    const { state } = this.#view
    if (this.#isTooLong(state)) this.#refuse()
    else this.#accepted = state
    this.#tellTrigger(this.#view.state)
  }

  #paste(event: ClipboardEvent): boolean {
    event.preventDefault()
    const data = event.clipboardData
    const text = data?.getData('text/plain').replace(/\r\n?/g, '\n')
    if (!text || data?.files.length) {
      this.#events.onMetaPaste(event)
      return true
    }
    const { doc, selection } = this.#view.state
    const replaced = doc.textBetween(selection.from, selection.to)
    const room = TEXT_INPUT_MAX_LENGTH - getDomText(doc).length + replaced.length
    // Half an emoji can't be sent.
    const fitting = text.slice(0, Math.max(room, 0)).replace(/[\uD800-\uDBFF]$/, '')
    if (fitting) this.type(toContent(fitting))
    return true
  }
}
