/*
 * Checks the voice detector against a fake microphone and a fake clock, so that each sample falls
 * at a known millisecond. The tests change the microphone's fields between ticks, and the detector
 * sees the change at its next sample. One test goes through windows of 30 samples, a second apart;
 * the other through single samples, 100 milliseconds apart. Both end with `stop` and make sure
 * that no more calls come.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { StreamVolume } from './played-stream'
import { ZvrtcVadSate } from './voice-activity'

// The clock starts at second 1000, so an unmute time of 0 lies far back: at the first decision
// 1030 seconds have passed, more than the window's 30.
beforeEach(() => void vi.useFakeTimers({ now: 1_000_000 }))
afterEach(() => void vi.useRealTimers())

/** A stream whose levels are `loudness` and `energy` of the moment. */
class Microphone {
  loudness = 0
  energy = 0
  isCaptured = true
  isMuted = true
  unmutedAt = 0
  threshold = 0

  isMute = () => this.isMuted
  getUnmuteStartTime = () => this.unmutedAt
  set_volume_threshold = (threshold: number) => {
    this.threshold = threshold
  }
  getVolume = (): StreamVolume | null => {
    if (!this.isCaptured) return null
    const { loudness: instant, energy } = this
    return { instant, energy, slow: 0, clip: 0, db: 0, origin_energy: energy, uid: 1 }
  }
}

test('outside audio channels a window of samples decides, a short while after an unmute not', () => {
  const microphone = new Microphone()
  const detector = new ZvrtcVadSate(microphone, 0.1, 0.12, 42, 1, 30, 8)
  const decided = vi.fn()
  detector.on('vad_state', null, decided)
  detector.start()
  expect(microphone.threshold).toBe(42)

  vi.advanceTimersByTime(29_999)
  expect(decided).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(decided).toHaveBeenLastCalledWith({ mute_state: true, vad: false })

  // The next decision falls 30 seconds from now, 10 after this unmute. As 10 is not more than 30,
  // the user doesn't count as muted, though he was silent.
  microphone.unmutedAt = Math.floor(Date.now() / 1000) + 20
  vi.advanceTimersByTime(30_000)
  expect(decided).toHaveBeenLastCalledWith({ mute_state: false, vad: false })

  vi.advanceTimersByTime(5000)
  // A single sample at exactly the threshold makes the whole window count as speech; 0.09
  // afterwards doesn't undo it.
  microphone.loudness = 0.1
  vi.advanceTimersByTime(1000)
  microphone.loudness = 0.09
  vi.advanceTimersByTime(24_000)
  expect(decided).toHaveBeenLastCalledWith({ mute_state: false, vad: true })
  vi.advanceTimersByTime(30_000)
  expect(decided).toHaveBeenLastCalledWith({ mute_state: true, vad: false })

  // A stream without a volume counts as speaking, not as silent.
  microphone.isCaptured = false
  vi.advanceTimersByTime(30_000)
  expect(decided).toHaveBeenLastCalledWith({ mute_state: false, vad: true })

  detector.stop()
  vi.advanceTimersByTime(60_000)
  expect(decided).toHaveBeenCalledTimes(5)
  expect(vi.getTimerCount()).toBe(0)
})

test('in an audio channel every sample is told', () => {
  const microphone = new Microphone()
  const detector = new ZvrtcVadSate(microphone, 0.12, 0.12, 42, 100, 30, 11)
  const told = vi.fn()
  detector.on('audio_channel_vad_state', null, told)
  detector.start()
  vi.advanceTimersByTime(100)
  expect(told).toHaveBeenLastCalledWith({
    mute_state: true,
    vad: false,
    volume: microphone.getVolume(),
  })
  // Loudness stays 0 here: in the audio channel the energy alone decides.
  Object.assign(microphone, { energy: 57, isMuted: false })
  vi.advanceTimersByTime(100)
  expect(told).toHaveBeenLastCalledWith(expect.objectContaining({ mute_state: false, vad: true }))
  microphone.isCaptured = false
  vi.advanceTimersByTime(100)
  expect(told).toHaveBeenLastCalledWith({ mute_state: false, vad: true, volume: null })
  detector.stop()
  vi.advanceTimersByTime(1000)
  expect(told).toHaveBeenCalledTimes(3)
})
