import { closeHistory, history, isHistoryTransaction, redo, undo } from 'prosemirror-history'
import { keymap } from 'prosemirror-keymap'
import type { Fragment, Node } from 'prosemirror-model'
import { type Command, EditorState, Selection, type Transaction } from 'prosemirror-state'
import { EditorView } from 'prosemirror-view'
import { getDomText, schema, toContent } from './content'

export const TEXT_INPUT_MAX_LENGTH = 1000

interface SurfaceEvents {
  onChange: (hasContent: boolean) => void
  onEnter: () => void
  /** What was written last is gone again, because the text had become too long. */
  onTooLong: () => void
  /** Something else than text was pasted. */
  onMetaPaste: (event: ClipboardEvent) => void
}

/** What is put in by the application isn't held to the limit. */
const INSERTED = 'inserted'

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
      handleDOMEvents: {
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

  /** Puts content in the selection's place as if it had been typed. */
  type(content: Fragment): void {
    this.#view.dispatch(this.#replaceSelection(content))
    this.focus()
  }

  /** Begins a new text: undoing doesn't bring the old one back. */
  clear(): void {
    this.#show(this.#empty())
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
    else if (isInput && this.#isTooLong(next)) this.#refuse()
    else this.#show(next)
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
