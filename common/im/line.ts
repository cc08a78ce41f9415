import type { EngineFailure } from '../engines/im'
import type {
  ChatEvent,
  PlatformFrame,
  RequestAnswer,
  RequestName,
  RequestValue,
  SignInEnd,
} from './protocol'
import { afterEverySleep } from './sleep'

/** What the sockets of pages have in common with those of the host's process. */
export interface LineSocket {
  addEventListener(type: 'open' | 'close', listener: () => void): void
  addEventListener(type: 'message', listener: (event: { data: unknown }) => void): void
  send(text: string): void
  close(): void
  /** Without waiting for the other end. */
  terminate?(): void
}

export interface LineListener {
  onConnecting(): void
  onConnected(): void
  onDisconnected(failure: EngineFailure): void
  /** The platform has ended the sign-in. */
  onEnded(reason: SignInEnd): void
  /** What was missed while the line was down comes in several portions. */
  onEvents(events: ChatEvent[], isLastPortion: boolean): void
  /** What the platform hears of the user from time to time. */
  signOfLife(): RequestValue<'signOfLife'>
}

type Timer = ReturnType<typeof setTimeout>

interface SignIn {
  hashId: string
  token: string
  /** From the platform, once it has let the user in. */
  id?: string | undefined
  resolve(isSignedIn: boolean): void
  reject(failure: EngineFailure): void
}

interface Question {
  frame: string
  resolve(answer: unknown): void
  reject(failure: EngineFailure): void
  /** Ends the waiting. For a message it runs until that has left. */
  limit: Timer
  isMessage: boolean
  /** A message has left, and only its answer tells whether the platform has stored it. */
  isUndecided?: boolean
}

const UNREACHABLE: EngineFailure = { errorCode: 1001, errorMsg: '无法连接聊天服务' }
const SIGNED_OUT: EngineFailure = { errorCode: 1002, errorMsg: '聊天服务未登录' }
const TIMED_OUT: EngineFailure = { errorCode: 1003, errorMsg: '聊天服务没有响应' }

/** Whoever waits for an answer should not wait longer, also while the line is down. */
const LONGEST_WAIT = 30_000
const FIRST_PAUSE = 250
/** Most cuts are short, and whoever writes in one shouldn't wait much longer than it lasts. */
const LONGEST_PAUSE_AT_FIRST = 1000
const SHORT_CUT = 30_000
const LONGEST_PAUSE = 10_000
const LIFE_INTERVAL = 20_000
const LIFE_INTERVAL_WHILE_ASKING = 5000
/** A line that owes an answer and is silent for so long counts as broken. */
const LONGEST_SILENCE = 10_000

/** Ids of what isn't asked again on a new line; the questions follow. */
const SIGN_IN = 0
const SIGN_OF_LIFE = 1

/**
 * The line to the platform while a user is signed in. When it breaks it is made again, and open
 * questions are asked again: the platform knows what it has already done.
 */
export class Line {
  /**
   * How much of what happened on the platform has arrived. The user's next sign-in goes on from
   * there, so that a new token costs nothing.
   */
  position: number | undefined
  #signIn: SignIn | undefined
  /** Hash id of whoever asked the open questions. */
  #asker = ''
  #socket: LineSocket | undefined
  #isUp = false
  #questions = new Map<number, Question>()
  #lastId = SIGN_OF_LIFE
  #pause = FIRST_PAUSE
  #downSince: number | undefined
  #reconnection: Timer | undefined
  #nextSign: Timer | undefined
  #silence: Timer | undefined
  #endWatch = () => {}

  constructor(
    private openSocket: () => LineSocket,
    private listener: LineListener,
  ) {}

  /**
   * False where the platform refuses the user; fails where it can't be reached. Whoever is signed in
   * already stays so, and the line is still made again by itself.
   */
  signIn(hashId: string, token: string): Promise<boolean> {
    const id = hashId === this.#signIn?.hashId ? this.#signIn.id : undefined
    if (id) this.#hangUp()
    else this.signOut()
    if (hashId !== this.#asker) {
      this.#drop(() => true)
      this.position = undefined
    }
    this.#asker = hashId
    return new Promise((resolve, reject) => {
      this.#signIn = { hashId, token, id, resolve, reject }
      this.#connect()
    })
  }

  /** Works without a connection. Undecided questions wait for the next sign-in of the same user. */
  signOut(): void {
    const signIn = this.#signIn
    this.#signIn = undefined
    this.#hangUp()
    signIn?.reject(SIGNED_OUT)
    this.#drop(({ isUndecided }) => !isUndecided)
  }

  /**
   * Waits while the line is down, but not for ever. A message that has left waits for its answer
   * however long that takes: whoever took it for failed would send the same thing twice.
   */
  ask<Name extends RequestName>(
    name: Name,
    value: RequestValue<Name>,
  ): Promise<RequestAnswer<Name>> {
    if (!this.#signIn?.id) return Promise.reject(SIGNED_OUT)
    return new Promise((resolve, reject) => {
      this.#lastId += 1
      const id = this.#lastId
      const question: Question = {
        frame: JSON.stringify({ id, name, value }),
        resolve: resolve as Question['resolve'],
        reject,
        limit: setTimeout(() => this.#take(id)?.reject(TIMED_OUT), LONGEST_WAIT),
        isMessage: name === 'send',
      }
      this.#questions.set(id, question)
      if (this.#isUp) this.#put(question)
    })
  }

  /** Tells the platform now what it would hear later. */
  giveSignOfLife(): void {
    clearTimeout(this.#nextSign)
    if (!this.#isUp) return
    this.#sendNow(SIGN_OF_LIFE, 'signOfLife', this.listener.signOfLife())
    const interval = this.#questions.size > 0 ? LIFE_INTERVAL_WHILE_ASKING : LIFE_INTERVAL
    this.#nextSign = setTimeout(() => this.giveSignOfLife(), interval)
  }

  #connect(): void {
    this.listener.onConnecting()
    const socket = this.openSocket()
    this.#socket = socket
    const isCurrent = () => this.#socket === socket
    socket.addEventListener('open', () => isCurrent() && this.#introduce())
    socket.addEventListener(
      'message',
      ({ data }) => isCurrent() && this.#hear(JSON.parse(String(data))),
    )
    socket.addEventListener('close', () => isCurrent() && this.#lose())
  }

  #introduce(): void {
    if (!this.#signIn) return
    const { hashId, token, id: signInId } = this.#signIn
    const life = this.listener.signOfLife()
    this.#sendNow(SIGN_IN, 'signIn', { hashId, token, life, signInId, position: this.position })
  }

  #hear(frame: PlatformFrame): void {
    this.#endSilence()
    if ('ended' in frame) {
      this.#end(frame.ended)
    } else if ('refusal' in frame) {
      const { code: errorCode, text: errorMsg } = frame.refusal
      this.#take(frame.id)?.reject({ errorCode, errorMsg })
    } else {
      this.position = frame.position
      if ('events' in frame) this.listener.onEvents(frame.events, frame.isLast)
      else if (frame.id === SIGN_IN) this.#enter(frame.value as RequestAnswer<'signIn'>)
      else this.#take(frame.id)?.resolve(frame.value)
    }
  }

  #enter({ signInId }: RequestAnswer<'signIn'>): void {
    if (!this.#signIn) return
    this.#signIn.id = signInId
    this.#isUp = true
    this.#endWatch = afterEverySleep(() => this.giveSignOfLife())
    this.#pause = FIRST_PAUSE
    this.#downSince = undefined
    this.listener.onConnected()
    this.#signIn.resolve(true)
    this.giveSignOfLife()
    for (const question of this.#questions.values()) this.#put(question)
  }

  #end(reason: SignInEnd): void {
    const wasSignedIn = this.#signIn?.id !== undefined
    this.#signIn?.resolve(false)
    this.signOut()
    if (wasSignedIn) this.listener.onEnded(reason)
  }

  #lose(): void {
    this.#hangUp()
    this.listener.onDisconnected(UNREACHABLE)
    this.#signIn?.reject(UNREACHABLE)
    if (this.#signIn?.id) {
      this.#reconnection = setTimeout(() => this.#connect(), this.#pause)
      this.#downSince ??= performance.now()
      const isShort = performance.now() - this.#downSince < SHORT_CUT
      this.#pause = Math.min(this.#pause * 2, isShort ? LONGEST_PAUSE_AT_FIRST : LONGEST_PAUSE)
    } else {
      this.#signIn = undefined
    }
  }

  #hangUp(): void {
    const socket = this.#socket
    this.#socket = undefined
    this.#isUp = false
    clearTimeout(this.#reconnection)
    clearTimeout(this.#nextSign)
    this.#endSilence()
    this.#endWatch()
    socket?.close()
  }

  #sendNow<Name extends RequestName>(id: number, name: Name, value: RequestValue<Name>): void {
    this.#silence ??= setTimeout(() => {
      this.#socket?.terminate?.()
      this.#lose()
    }, LONGEST_SILENCE)
    this.#socket?.send(JSON.stringify({ id, name, value }))
  }

  #endSilence(): void {
    clearTimeout(this.#silence)
    this.#silence = undefined
  }

  #put(question: Question): void {
    if (question.isMessage) {
      clearTimeout(question.limit)
      question.isUndecided = true
    }
    // An answer may take its time, but not that to a sign of life, unless the line is dead.
    if (!this.#silence) this.giveSignOfLife()
    this.#socket?.send(question.frame)
  }

  #drop(isOver: (question: Question) => boolean): void {
    for (const [id, question] of this.#questions) {
      if (isOver(question)) this.#take(id)?.reject(SIGNED_OUT)
    }
  }

  /** The question, which counts as settled from now on. */
  #take(id: number): Question | undefined {
    const question = this.#questions.get(id)
    this.#questions.delete(id)
    clearTimeout(question?.limit)
    return question
  }
}
