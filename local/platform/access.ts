import type { Addresses, Platform } from './hosts'
import { publicKeyOf } from './secrets'
import { DEMO_ACCOUNT } from './seeds/people'

/** What a client needs to reach a platform, and the person before it to sign in. */
export interface Access extends Addresses {
  publicKey: string
  account: { nickname: string; password: string }
  /** The process where SMS codes appear. */
  pid: number
}

export const accessTo = ({ addresses, secrets }: Platform): Access => ({
  ...addresses,
  publicKey: publicKeyOf(secrets),
  account: { nickname: DEMO_ACCOUNT, password: secrets.demoPassword },
  pid: process.pid,
})
