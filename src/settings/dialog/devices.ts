import { uniqBy } from 'es-toolkit'
import type { MediaDevice } from '../../voice/sound'

export interface DeviceLists {
  inputs: MediaDevice[]
  outputs: MediaDevice[]
}

const NONE = { audioinput: '没有输入设备', audiooutput: '没有输出设备' }

/** What there is to choose from. The system lists its default device a second time under its own name. */
export function listDevices(devices: readonly MediaDevice[]): DeviceLists {
  const ofKind = (kind: keyof typeof NONE) => {
    const found = uniqBy(
      devices.filter((device) => device.kind === kind),
      ({ groupId }) => groupId,
    )
    return found.length > 0
      ? found
      : [{ deviceId: 'default', label: NONE[kind], kind, groupId: '' }]
  }
  return { inputs: ofKind('audioinput'), outputs: ofKind('audiooutput') }
}

/** The chosen device as long as it is attached, else the system's default one. */
export const chooseDevice = (devices: readonly MediaDevice[], chosen?: MediaDevice) =>
  devices.find(({ deviceId }) => deviceId === chosen?.deviceId) ??
  devices.find(({ deviceId }) => deviceId === 'default')
