import { isPlainObject } from 'es-toolkit'
import { type Observable, ReplaySubject } from 'rxjs'

/** A message that members of its room are asked to confirm. */
export interface TodoEntry {
  todoId: number
  /** The user's own state: 1 not seen yet, 2 seen, 3 done. */
  todoStatus?: number
  todoFinishNum?: number
  /** The message's sequence. */
  todoMsgId?: number
}

/** `defaultSelect` 1 marks the usual one. */
export interface TodoTime {
  todoTimeType: number
  todoTimeDesc: string
  defaultSelect?: number
}

interface SharedData {
  todoList: { todoList: TodoEntry[] }
  /** The deadlines that the room offers. */
  todoSettingConfig: { todoTimeSelectList: TodoTime[] }
}

interface Entry {
  stream: ReplaySubject<unknown>
  value?: unknown
}

/** What one part of the open room knows and others need. */
export class DC {
  readonly #entries = new Map<string, Entry>()

  /**
   * Begins with the last value, if there is one.
   * @offered
   */
  get<Key extends keyof SharedData>(key: Key): Observable<SharedData[Key]> {
    return this.#entryOf(key).stream as Observable<unknown> as Observable<SharedData[Key]>
  }

  last<Key extends keyof SharedData>(key: Key): SharedData[Key] | undefined {
    return this.#entryOf(key).value as SharedData[Key] | undefined
  }

  /** An object is merged into the last value, unless it is to replace that. */
  push<Key extends keyof SharedData>(key: Key, data?: SharedData[Key], isWhole = false): void {
    const isList = Array.isArray(data)
    if (data !== undefined && !isList && !isPlainObject(data)) {
      throw new Error('common.push data must be an object')
    }
    const entry = this.#entryOf(key)
    entry.value = isList || isWhole ? data : { ...(entry.value as object | undefined), ...data }
    entry.stream.next(isList ? [...data] : { ...(entry.value as object | undefined) })
  }

  #entryOf(key: string): Entry {
    const entry = this.#entries.get(key) ?? { stream: new ReplaySubject<unknown>(1) }
    this.#entries.set(key, entry)
    return entry
  }
}

export const dc = new DC()
