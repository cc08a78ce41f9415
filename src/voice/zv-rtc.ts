/**
 * The voice engine, as far as it can be reached without a connection. What is chosen here rests in the
 * sound settings; the engine takes it from there once it connects.
 */
export const ZVRTC = {
  /** Devices of every kind. Their names are known once the microphone may be used. */
  async getDevice(): Promise<MediaDeviceInfo[]> {
    if (!navigator.mediaDevices?.enumerateDevices) {
      throw new Error('enumerateDevices is not available')
    }
    return navigator.mediaDevices.enumerateDevices()
  },
  setInputDevice(_deviceId?: string): void {},
  setOutputDevice(_deviceId?: string): void {},
  setAudioMode(_mode: number): void {},
}
