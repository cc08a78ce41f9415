import type { Addresses, Platform } from './hosts'
import { publicKeyOf } from './secrets'
import { DEMO_ACCOUNT } from './seeds/people'
import { DEFAULT_AGENT, SCHEDULE } from './voice/schedule'

/** What a client needs to reach a platform, and the person before it to sign in. */
export interface Access extends Addresses {
  publicKey: string
  /** As the voice client takes them. */
  voice: { websock_url: string; schedule_url: string; schedule_token: string }
  account: { nickname: string; password: string }
  /** The process where SMS codes appear. */
  pid: number
}

export const accessTo = ({ addresses, secrets }: Platform): Access => ({
  ...addresses,
  publicKey: publicKeyOf(secrets),
  voice: {
    websock_url: addresses.main.replace(/^http/, 'ws') + DEFAULT_AGENT,
    schedule_url: addresses.main + SCHEDULE,
    schedule_token: secrets.scheduleSecret,
  },
  account: { nickname: DEMO_ACCOUNT, password: secrets.demoPassword },
  pid: process.pid,
})
