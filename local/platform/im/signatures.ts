import { createHmac } from 'node:crypto'
import type { Secrets } from '../secrets'
import type { State } from '../state'

/** What signs a device's page in to the chat, for as long as the device is signed in. */
export const signatureFor = ({ privateKey }: Secrets, session: string): string =>
  createHmac('sha256', privateKey).update(session).digest('hex')

/** Empty for a signature that isn't valid. */
export const sessionOfSignature = ({ sessions }: State, secrets: Secrets, signature: string) =>
  Object.keys(sessions).find((session) => signatureFor(secrets, session) === signature) ?? ''
