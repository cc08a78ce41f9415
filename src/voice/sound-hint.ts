import { defaultLogger } from '../log/page-log'
import { LatestLoad } from '../services/latest-load'
import { startAppListening } from '../store/app-store'
import { sleep } from '../timing/sleep'
import { HINT_NOTES } from './hint-notes'
import { soundSlice } from './sound'
import type { SoundType } from './sounds'

const { hitPlay, hitPlayOver } = soundSlice.actions

/** Of a note at full volume: several sound at once, and none should startle. */
const LOUDEST = 0.25
const ATTACK = 0.01
const LONGEST = 2000

/**
 * The one player of the hint sounds. It doesn't need a window in sight, as a media element does that
 * has never played before.
 */
class SoundHint {
  #context: AudioContext | undefined
  #playing: OscillatorNode[] = []
  /** The sound that is heard now. */
  current: SoundType | undefined
  readonly #sounds = new LatestLoad()

  /** Takes the place of the sound before it. Volumes go from 0 to 1. Tells whether it came to its end. */
  async play(sound: SoundType, volume: number): Promise<boolean> {
    for (const note of this.#playing) note.stop()
    const isWanted = this.#sounds.start()
    this.current = sound
    const heard = this.#playNotes(sound, volume, isWanted).catch((error) =>
      defaultLogger.warn('No sound', sound, error),
    )
    // Where no device takes the sound, it has no end, and must not keep the next one waiting.
    await Promise.race([heard, sleep(LONGEST)])
    if (!isWanted()) return false
    this.current = undefined
    // A context that runs on costs time, also in silence.
    this.#context?.suspend()
    return true
  }

  async #playNotes(sound: SoundType, volume: number, isWanted: () => boolean): Promise<void> {
    this.#context ??= new AudioContext()
    const context = this.#context
    await context.resume()
    if (!isWanted()) return
    this.#playing = HINT_NOTES[sound].map(([frequency, start, length]) => {
      const from = context.currentTime + start
      const gain = new GainNode(context, { gain: 0 })
      gain.gain.setValueAtTime(0, from)
      gain.gain.linearRampToValueAtTime(volume * LOUDEST, from + ATTACK)
      gain.gain.setTargetAtTime(0, from + ATTACK, length / 4)
      const note = new OscillatorNode(context, { type: 'triangle', frequency })
      note.connect(gain).connect(context.destination)
      note.start(from)
      note.stop(from + length)
      return note
    })
    await new Promise((resolve) => this.#playing.at(-1)?.addEventListener('ended', resolve))
  }
}

/** Plays what the sound settings say is to be heard now. */
export function followHintSounds(): void {
  const player = new SoundHint()
  startAppListening({
    actionCreator: hitPlay,
    async effect({ payload }, { dispatch, getState }) {
      const { testVolume, volume } = getState().common.sound
      // Many messages at once make one sound, not a rattle.
      if (payload === player.current && !testVolume) return
      const loudness = Math.min(testVolume || volume, 100) / 100
      if (await player.play(payload, loudness)) dispatch(hitPlayOver())
    },
  })
}
