import { ZvrtcLogger } from '../logger'

export type AudioDeviceKind = 'audioinput' | 'audiooutput'

/** The default device stands there twice: as the default, and as what it is. */
export async function detect_devices(kind: AudioDeviceKind): Promise<string[]> {
  try {
    const devices = await navigator.mediaDevices.enumerateDevices()
    return devices
      .filter((device) => device.kind === kind)
      .flatMap(({ deviceId, label }) => (deviceId === 'default' ? [label, label] : [label]))
  } catch (error) {
    ZvrtcLogger.log('detect_devices failed', error)
    return []
  }
}
