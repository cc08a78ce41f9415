import {
  constants,
  createPublicKey,
  generateKeyPair,
  privateDecrypt,
  randomBytes,
  randomInt,
} from 'node:crypto'
import { readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'

/** What a data folder's platform makes at its first start, so that none of it is built in. */
export interface Secrets {
  /** The passport's, in PEM. */
  privateKey: string
  demoPassword: string
  /** Signs what voice clients ask of the schedule. */
  scheduleSecret: string
}

export async function openSecrets(dataDir: string): Promise<Secrets & { isPasswordNew: boolean }> {
  const file = join(dataDir, 'secrets.json')
  const kept = readSecrets(file)
  // A folder of earlier days lacks those that have come since.
  const secrets: Secrets = {
    privateKey: kept.privateKey ?? (await makePrivateKey()),
    demoPassword: kept.demoPassword ?? String(randomInt(100_000, 1_000_000)),
    scheduleSecret: kept.scheduleSecret ?? randomBytes(8).toString('hex'),
  }
  const text = JSON.stringify(secrets)
  if (text !== JSON.stringify(kept)) {
    // Half a file would lose the password that the saved accounts have.
    writeFileSync(`${file}.new`, text, { mode: 0o600, flush: true })
    renameSync(`${file}.new`, file)
  }
  return { ...secrets, isPasswordNew: !kept.demoPassword }
}

function readSecrets(file: string): Partial<Secrets> {
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch {
    return {}
  }
}

async function makePrivateKey(): Promise<string> {
  const { privateKey } = await promisify(generateKeyPair)('rsa', { modulusLength: 2048 })
  return String(privateKey.export({ type: 'pkcs8', format: 'pem' }))
}

/** As clients have it in their configuration. */
export const publicKeyOf = ({ privateKey }: Secrets): string =>
  createPublicKey(privateKey).export({ type: 'spki', format: 'der' }).toString('base64')

/** Reads what a client encrypted with the public key. */
export function decrypt({ privateKey }: Secrets, text: string): string {
  const padding = constants.RSA_PKCS1_OAEP_PADDING
  const key = { key: privateKey, padding, oaepHash: 'sha256' }
  return String(privateDecrypt(key, Buffer.from(text, 'base64')))
}
