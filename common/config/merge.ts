import { WEB_IM_PATH } from '../im/protocol'
import { defaults, type SystemName, systems } from './table'

/** Keys of the defaults always have a value; those of one system and of the environment may not. */
export type Configuration = Readonly<Record<string, string> & Record<keyof typeof defaults, string>>

/** Where a locally running platform answers, each without a path. */
export interface LocalPlatform {
  main: string
  pc: string
  passport: string
  /** That of the passport. */
  publicKey?: string | undefined
}

interface Layers {
  /** The lowest layer: it adds keys to the table but changes none. */
  processEnvironment?: Readonly<Record<string, string | undefined>>
  system: SystemName
  localPlatform?: LocalPlatform | undefined
}

export function mergeConfiguration(layers: Layers): Configuration {
  return {
    ...(layers.processEnvironment as Record<string, string>),
    ...(layers.localPlatform ? moveTo(layers.localPlatform) : defaults),
    ...systems[layers.system],
  }
}

const ORIGIN = /^https?:\/\/[^/]+/

/** The defaults with every address on the local platform; paths stay. */
function moveTo(platform: LocalPlatform): typeof defaults {
  const origins = new Map([
    [defaults.MAIN_PC_URL, platform.pc],
    [defaults.PASSPORT_HOST, platform.passport],
  ])
  const moved = Object.entries(defaults).map(([key, value]) => [
    key,
    value.replace(ORIGIN, (origin) => origins.get(origin) ?? platform.main),
  ])
  return {
    ...Object.fromEntries(moved),
    VEBO_HOST: new URL(platform.main).host,
    // Where the demo account is at home.
    NOTIFY_SWITCH_CHANNEL_LIST: `${defaults.NOTIFY_SWITCH_CHANNEL_LIST},6100001`,
    PASSPORT_PUBLIC_KEY: platform.publicKey ?? '',
    WEB_IM_URL: platform.main.replace(/^http/, 'ws') + WEB_IM_PATH,
    VOD_UPLOAD_URL: `${platform.main}/local/videos`,
    // It also answers as the other clients of this computer, of which tests let some run.
    PC_AUTH_PORT: new URL(platform.main).port,
    TOOL_AUTH_PORT: new URL(platform.pc).port,
  }
}
