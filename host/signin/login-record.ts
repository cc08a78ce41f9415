import { safeStorage } from 'electron'
import type { LoginInfo } from '#common/channels/sign-in'
import { genToken } from '#common/signin/gen-token'
import { logger } from '../logs/logger'
import { type StoredLoginInfo, storage } from '../store/storage'

/**
 * The one access to the sign-in record. In memory it is decrypted and counts at once; the disk has
 * it encrypted by the system for this user, or not at all where the system can't do that.
 */
class LoginRecord {
  #info: Promise<LoginInfo> | undefined
  #writes = 0

  /** Waits for the system's key only at the first call. */
  read(): Promise<LoginInfo> {
    this.#info ??= this.#load()
    return this.#info
  }

  /** Completes when the disk has the record as well, as far as it can. */
  async write(fields: Omit<LoginInfo, 'token'>): Promise<void> {
    const info = withToken(fields)
    this.#info = Promise.resolve(info)
    await this.#keep(info)
  }

  async #load(): Promise<LoginInfo> {
    try {
      const { encrypted, ...plain } = storage.get('loginInfo')
      if (encrypted === undefined) {
        const info = withToken(plain)
        if (info.token) this.#keep(info)
        return info
      }
      const { result, shouldReEncrypt } = await safeStorage.decryptStringAsync(
        Buffer.from(encrypted, 'base64'),
      )
      const info = withToken(JSON.parse(result))
      if (shouldReEncrypt) this.#keep(info)
      return info
    } catch {
      // The record stays where it is: a key ring that is locked today may open at the next start.
      logger.error('The stored sign-in cannot be read')
      return withToken({})
    }
  }

  async #keep(info: LoginInfo) {
    const write = ++this.#writes
    const stored = await encrypt(info)
    if (write !== this.#writes) return
    try {
      storage.set('loginInfo', stored)
    } catch (error) {
      logger.error('The sign-in cannot be stored', error)
    }
  }
}

async function encrypt(info: LoginInfo): Promise<StoredLoginInfo> {
  if (!info.token && !info.long_token) return {}
  try {
    const encrypted = await safeStorage.encryptStringAsync(JSON.stringify(info))
    return { encrypted: encrypted.toString('base64') }
  } catch {
    logger.error('The sign-in cannot be encrypted and lasts until the application ends')
    return {}
  }
}

const withToken = (fields: Partial<LoginInfo>): LoginInfo => ({
  jwt_token: '',
  long_token: '',
  ...fields,
  token: genToken(fields),
})

export const loginRecord = new LoginRecord()
