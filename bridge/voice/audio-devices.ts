import { isEqual, uniqBy } from 'es-toolkit'

export interface AudioDevice {
  deviceId: string
  groupId: string
  label: string
  kind: MediaDeviceKind
}

type AudioKind = 'audioinput' | 'audiooutput'

async function listDevices(): Promise<AudioDevice[]> {
  const devices = (await navigator.mediaDevices?.enumerateDevices?.()) ?? []
  return devices.map(({ deviceId, groupId, label, kind }) => ({ deviceId, groupId, label, kind }))
}

/** Some devices appear twice, as themselves and as the default one. */
const getUniqueGids = (devices: AudioDevice[]) => uniqBy(devices, ({ groupId }) => groupId)

/** Microphones, then speakers. */
export async function listAudioDevices(): Promise<AudioDevice[]> {
  const devices = await listDevices()
  const ofKind = (kind: AudioKind) =>
    getUniqueGids(devices.filter((device) => device.kind === kind))
  return [...ofKind('audioinput'), ...ofKind('audiooutput')]
}

interface DeviceSetters {
  setNamed(device: { deviceName: string }): Promise<unknown>
  setDefault(): Promise<unknown>
}

/** Microphones or speakers: those that there are, and the one that the engine uses. */
export class AudioDevices {
  readonly #kind: AudioKind
  readonly #engine: DeviceSetters
  #devices: AudioDevice[] = []
  current: AudioDevice | undefined

  constructor(kind: AudioKind, engine: DeviceSetters) {
    this.#kind = kind
    this.#engine = engine
  }

  /** None at all, or the chosen one was unplugged. */
  get isMissing(): boolean {
    const { current } = this
    return this.#devices.length === 0 || (current !== undefined && !this.#has(current))
  }

  /** The default one where there is no such device. */
  async choose(deviceId?: string): Promise<void> {
    const devices = (await listDevices()).filter(({ kind }) => kind === this.#kind)
    const device = devices.find((device) => device.deviceId === deviceId)
    if (!device || device.deviceId === 'default') await this.#engine.setDefault()
    else await this.#engine.setNamed({ deviceName: device.label })
    this.current = device ?? devices.find(({ deviceId }) => deviceId === 'default') ?? devices[0]
  }

  take(listed: AudioDevice[]) {
    this.#devices = listed.filter(({ kind }) => kind === this.#kind)
  }

  /**
   * What is plugged in is used from now on, and the default device in place of one that is unplugged.
   * Tells what has happened: "moved" where the user has chosen another default device in his system.
   */
  async follow(listed: AudioDevice[]): Promise<'changed' | 'moved' | undefined> {
    const before = this.#devices
    this.take(listed)
    if (isEqual(this.#devices, before)) return undefined
    const added = this.#devices.find(({ groupId }) =>
      before.every((old) => old.groupId !== groupId),
    )
    if (!this.current || !this.#has(this.current)) await this.choose()
    else if (added) await this.choose(added.deviceId)
    else if (this.#hasMoved(this.current)) {
      await this.choose()
      return 'moved'
    }
    return 'changed'
  }

  /** The system's default device is another one by now. */
  #hasMoved({ deviceId, groupId }: AudioDevice): boolean {
    const now = this.#devices.find((device) => device.deviceId === deviceId)
    return deviceId === 'default' && now !== undefined && now.groupId !== groupId
  }

  #has({ groupId }: AudioDevice): boolean {
    return this.#devices.some((device) => device.groupId === groupId)
  }
}
