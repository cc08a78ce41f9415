import { startAppListening } from '../store/app-store'
import { HINT_NOTES } from './hint-notes'
import { soundSlice } from './sound'
import type { SoundType } from './sounds'

const { hitPlay, hitPlayOver } = soundSlice.actions

/** Of a note at full volume: several sound at once, and none should startle. */
const LOUDEST = 0.25
const ATTACK = 0.01

/**
 * The one player of the hint sounds. It doesn't need a window in sight, as a media element does that
 * has never played before.
 */
class SoundHint {
  #context: AudioContext | undefined
  #playing: OscillatorNode[] = []

  /** Ends the sound before it. Volumes go from 0 to 1. */
  async play(sound: SoundType, volume: number, onEnd: () => void): Promise<void> {
    this.#context ??= new AudioContext()
    const context = this.#context
    for (const note of this.#playing) {
      note.onended = null
      note.stop()
    }
    this.#playing = []
    await context.resume()
    this.#playing = HINT_NOTES[sound].map(([frequency, start, length]) => {
      const from = context.currentTime + start
      const gain = new GainNode(context, { gain: 0 })
      gain.gain.linearRampToValueAtTime(volume * LOUDEST, from + ATTACK)
      gain.gain.setTargetAtTime(0, from + ATTACK, length / 4)
      const note = new OscillatorNode(context, { type: 'triangle', frequency })
      note.connect(gain).connect(context.destination)
      note.start(from)
      note.stop(from + length)
      return note
    })
    const last = this.#playing.at(-1)
    if (!last) return
    last.onended = () => {
      // A context that runs on costs time, also in silence.
      context.suspend()
      onEnd()
    }
  }
}

/** Plays what the sound settings say is to be heard now. */
export function followHintSounds(): void {
  const player = new SoundHint()
  startAppListening({
    actionCreator: hitPlay,
    effect({ payload }, { dispatch, getState }) {
      const { testVolume, volume } = getState().common.sound
      const loudness = Math.min(testVolume || volume, 100) / 100
      return player.play(payload, loudness, () => dispatch(hitPlayOver()))
    },
  })
}
