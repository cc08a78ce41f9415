/*
 * Encrypts texts with AES-256-GCM under a random key kept in a file of the user's configuration
 * folder. Encryption and decryption first require a ready application, then get the key through
 * `loadKey`, which reads the file, creates it if needed and remembers the result by folder. The
 * output carries its own IV and tag, so the key file is all that decryption needs besides.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import {
  chmodSync,
  existsSync,
  linkSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { application } from './application.ts'

/**
 * An encrypted text is prefix, IV, tag and ciphertext in this order: 3 + 12 + 16 = 31 bytes come
 * before the ciphertext. Changing a length or the order makes stored texts unreadable.
 */
const PREFIX = Buffer.from('zk1')
const IV_LENGTH = 12
const TAG_LENGTH = 16
const KEY_LENGTH = 32

/** Apart from every data folder, so that a copied data folder does not carry its own key. */
function keyFolder(): string {
  // An empty variable counts as unset, hence `||` and not `??`.
  const configuration = process.env.XDG_CONFIG_HOME || join(homedir(), '.config')
  return join(configuration, 'zv-channel-client-keys')
}

/** Nothing where there is none yet. One that nobody can use would cost a sign-in at every start. */
function readKey(file: string): Buffer | undefined {
  if (!existsSync(file)) return undefined
  const key = readFileSync(file)
  if (key.length === KEY_LENGTH) return key
  // Moving the file away frees its name, without which `createKey` could not link a new key there.
  renameSync(file, `${file}.damaged`)
  return undefined
}

/** A link appears whole or not at all: of several processes the first one's key counts for all. */
function createKey(folder: string, file: string): void {
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  // The mode given to `mkdirSync` applies only to a folder it creates; this also narrows one that
  // existed before.
  chmodSync(folder, 0o700)
  const draft = join(folder, `.${process.pid}-${randomBytes(6).toString('hex')}`)
  writeFileSync(draft, randomBytes(KEY_LENGTH), { mode: 0o600, flag: 'wx' })
  try {
    linkSync(draft, file)
  } catch (error) {
    // EEXIST means that another process was first. Its key stays, and `loadKey` reads that one.
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
  } finally {
    // Removes only the draft's name: a key that was linked lives on under the other one.
    rmSync(draft)
  }
}

const keys = new Map<string, Buffer>()

function loadKey(): Buffer {
  const folder = keyFolder()
  const known = keys.get(folder)
  if (known) return known
  const file = join(folder, 'safe-storage.key')
  let key = readKey(file)
  if (!key) {
    createKey(folder, file)
    // Read back from the file instead of using the bytes just drawn, since those may have lost to
    // another process.
    key = readKey(file)
  }
  if (!key) throw new Error(`There is no key in ${folder}`)
  keys.set(folder, key)
  return key
}

function isEncryptionAvailable(): boolean {
  if (!application.isReady()) return false
  try {
    // Asking has an effect: the first call may create the key file. Any failure to do so counts as
    // unavailable.
    return loadKey().length === KEY_LENGTH
  } catch {
    return false
  }
}

function requireReady(): void {
  if (!application.isReady()) throw new Error('safeStorage cannot be used before app is ready')
}

function encryptString(plainText: string): Buffer {
  requireReady()
  const iv = randomBytes(IV_LENGTH)
  const cipher = createCipheriv('aes-256-gcm', loadKey(), iv)
  const encrypted = Buffer.concat([cipher.update(plainText, 'utf8'), cipher.final()])
  // The tag exists only after `final()`, so it can't be fetched earlier although it stands before
  // the ciphertext.
  return Buffer.concat([PREFIX, iv, cipher.getAuthTag(), encrypted])
}

function decryptString(encrypted: Buffer): string {
  requireReady()
  // Electron reads nothing from nothing, and callers may rely on it for a value never stored.
  if (encrypted.length === 0) return ''
  const start = PREFIX.length + IV_LENGTH + TAG_LENGTH
  // Exactly 31 bytes are valid: they are what an empty text encrypts to.
  if (encrypted.length < start || !encrypted.subarray(0, PREFIX.length).equals(PREFIX)) {
    throw new Error(
      'Error while decrypting the ciphertext provided to safeStorage.decryptString. ' +
        'Ciphertext does not appear to be encrypted.',
    )
  }
  const iv = encrypted.subarray(PREFIX.length, PREFIX.length + IV_LENGTH)
  const decipher = createDecipheriv('aes-256-gcm', loadKey(), iv, { authTagLength: TAG_LENGTH })
  decipher.setAuthTag(encrypted.subarray(PREFIX.length + IV_LENGTH, start))
  // `final()` throws if the tag does not match, so no text gets out unverified. The key is loaded
  // outside this block, so that trouble with its file keeps its own message.
  try {
    const text = Buffer.concat([decipher.update(encrypted.subarray(start)), decipher.final()])
    return text.toString('utf8')
  } catch {
    throw new Error('Error while decrypting the ciphertext provided to safeStorage.decryptString.')
  }
}

export const safeStorage = {
  isEncryptionAvailable,
  encryptString,
  decryptString,
  // The async forms do the same synchronous work, but errors arrive as rejections.
  isAsyncEncryptionAvailable: async () => isEncryptionAvailable(),
  encryptStringAsync: async (plainText) => encryptString(plainText),
  decryptStringAsync: async (encrypted) => ({
    result: decryptString(encrypted),
    shouldReEncrypt: false,
  }),
} satisfies Omit<Electron.SafeStorage, 'getSelectedStorageBackend' | 'setUsePlainTextEncryption'>
