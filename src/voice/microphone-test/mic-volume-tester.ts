import { nanoid } from 'nanoid'
import { defaultLogger } from '../../log/page-log'
import meterAddress from './test-audio-processor?worker&url'

interface TestOptions {
  deviceId?: string
  outputDeviceId?: string
  /** Told a whole number from 0 to 100 many times a second. */
  onSpeakVolumeChanged?: (volume: number) => void
}

interface RunningTest {
  stream: MediaStream
  context: AudioContext
  playback: HTMLAudioElement
}

const LOUDNESS = 1000

/** Lets the user hear and see his microphone, without a voice connection. */
export class MicVolumeTester {
  #taskId = ''
  #onVolume: TestOptions['onSpeakVolumeChanged']
  #running: RunningTest | undefined

  /** Whether the microphone could be had. A test that another one overtakes is no failure. */
  async startTest({
    deviceId = 'default',
    outputDeviceId = 'default',
    onSpeakVolumeChanged,
  }: TestOptions): Promise<boolean> {
    this.stopTest()
    const taskId = nanoid()
    this.#taskId = taskId
    this.#onVolume = onSpeakVolumeChanged
    let test: RunningTest | undefined
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: { deviceId } })
      test = { stream, context: new AudioContext(), playback: createPlayback(taskId) }
      await test.playback.setSinkId(outputDeviceId).catch(() => {})
      await test.context.audioWorklet.addModule(meterAddress)
      if (taskId !== this.#taskId) {
        release(test)
        return true
      }
      this.#connect(test)
      return true
    } catch (error) {
      defaultLogger.warn('The microphone can not be tested', error)
      if (test) release(test)
      return taskId !== this.#taskId
    }
  }

  stopTest(): void {
    this.#taskId = ''
    if (this.#running) release(this.#running)
    this.#running = undefined
    this.#onVolume?.(0)
  }

  #connect(test: RunningTest) {
    const { stream, context, playback } = test
    const source = context.createMediaStreamSource(stream)
    const meter = new AudioWorkletNode(context, 'test-audio-processor')
    meter.port.onmessage = ({ data }: MessageEvent<{ volume: number }>) => {
      if (test === this.#running) {
        this.#onVolume?.(Math.min(100, Math.round(data.volume * LOUDNESS)))
      }
    }
    source.connect(meter)
    const output = context.createMediaStreamDestination()
    source.connect(output)
    playback.srcObject = output.stream
    document.body.append(playback)
    this.#running = test
  }
}

function createPlayback(taskId: string): HTMLAudioElement {
  const playback = new Audio()
  playback.id = `micVolumeTester_${taskId}`
  playback.hidden = true
  playback.autoplay = true
  return playback
}

function release({ stream, context, playback }: RunningTest) {
  playback.srcObject = null
  playback.remove()
  context.close()
  for (const track of stream.getTracks()) track.stop()
}
