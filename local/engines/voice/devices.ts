import type { DeviceNames } from './messages'

type AudioKind = 'audioinput' | 'audiooutput'

let devices: MediaDeviceInfo[] = []

/** Tells of the devices now, and whenever others are there. */
export async function followDevices(tell: (inputs: DeviceNames, outputs: DeviceNames) => void) {
  const read = async () => {
    const all = await navigator.mediaDevices.enumerateDevices()
    // These stand for others, which are in the list as well.
    devices = all.filter(({ deviceId }) => !['default', 'communications'].includes(deviceId))
    tell(namesOf('audioinput'), namesOf('audiooutput'))
  }
  navigator.mediaDevices.addEventListener('devicechange', read)
  await read()
}

const namesOf = (kind: AudioKind) =>
  Object.fromEntries(
    devices
      .filter((device) => device.kind === kind)
      .map(({ deviceId, label }) => [deviceId, label]),
  )

export const deviceOf = (kind: AudioKind, name: string | undefined) =>
  devices.find((device) => device.kind === kind && device.label === name)?.deviceId
