import { type MuteAnswer, RTCIpcEvents } from '#common/ipc/voice'
import { call, listen } from '../host-link'

/** The service's answer comes long before, or not at all. */
const LONGEST_ANSWER_MS = 10_000

const FAILED = 100

interface Request {
  isMute: boolean
  limit?: ReturnType<typeof setTimeout>
}

/**
 * Opens and closes the user's microphone, one request at a time. While one is under way only the
 * latest wish is kept, and follows it.
 */
export class MuteAudioManager {
  readonly #onResponse: (answer: MuteAnswer) => void
  #request: Request | undefined
  #nextIsMute: boolean | undefined

  /** Is told where the engine was not asked, or could not be. */
  constructor(onResponse: (answer: MuteAnswer) => void) {
    this.#onResponse = onResponse
    listen(RTCIpcEvents.RTC_EVENT_BUS, ({ eventName, payload }) => {
      if (eventName === 'on_mute_audio_resp' && payload.isMute === this.#request?.isMute)
        this.#finish()
      if (eventName === 'websock-closed' || eventName === 'on_leave_channel') this.forget()
    })
  }

  mute = () => this.#ask(true)
  unmute = () => this.#ask(false)

  /** The connection that was asked is gone. */
  forget() {
    clearTimeout(this.#request?.limit)
    this.#request = undefined
    this.#nextIsMute = undefined
  }

  async #ask(isMute: boolean): Promise<0 | undefined> {
    if (this.#request) {
      this.#nextIsMute = isMute
      return 0
    }
    const request: Request = { isMute }
    this.#request = request
    const { RTC_MUTE_VOICE, RTC_UNMUTE_VOICE } = RTCIpcEvents
    let state = 0
    try {
      if (await call(isMute ? RTC_MUTE_VOICE : RTC_UNMUTE_VOICE)) {
        if (this.#request === request)
          request.limit = setTimeout(() => this.#finish(), LONGEST_ANSWER_MS)
        return undefined
      }
    } catch {
      state = FAILED
    }
    if (this.#request !== request) return undefined
    this.#onResponse({ isMute, state })
    this.#finish()
    return undefined
  }

  #finish() {
    const next = this.#nextIsMute
    this.forget()
    if (next !== undefined) this.#ask(next)
  }
}
