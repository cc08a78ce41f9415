import { EventEmitter } from 'node:events'
import { isDeepStrictEqual } from 'node:util'
import { safeStorage } from 'electron'
import type { LoginInfo } from '#common/ipc/sign-in'
import { genToken } from '#common/signin/gen-token'
import { getVersion } from '../config/application'
import { env } from '../config/env'
import { getDeviceID } from '../device/device-id'
import { logger } from '../logs/logger'
import { keepSecret } from '../logs/secrets'
import { lastTasks } from '../startup/hold-quit'
import { type StoredLoginInfo, storage } from '../store/storage'

/**
 * The one access to the sign-in record. In memory it is decrypted and counts at once; the disk has
 * it encrypted by the system for this user, or not at all where the system can't do that.
 */
class LoginRecord extends EventEmitter<{
  change: [now: LoginInfo]
  /** Somebody else is signed in now, or nobody. */
  userChange: [before: LoginInfo]
}> {
  #info = withToken({})
  #loading: Promise<void> | undefined
  #writes = 0
  /** Whom the record on the disk names. */
  #storedUser: string | undefined
  readonly #writeAgain = () => this.#write(this.#info)

  /** Waits for the system's key only at the first call. */
  async read(): Promise<LoginInfo> {
    this.#loading ??= this.#load()
    await this.#loading
    return this.#info
  }

  /** Counts at once, and completes when the disk has it as well. */
  async update(change: (info: LoginInfo) => Partial<LoginInfo>): Promise<LoginInfo> {
    await this.read()
    const before = this.#info
    const info = withToken(change(before))
    this.#hold(info)
    if (!isDeepStrictEqual(info, before)) this.emit('change', info)
    if (userOf(info) !== userOf(before)) this.emit('userChange', before)
    await this.#write(info)
    return info
  }

  async #load() {
    const restored = await this.#restore()
    this.#storedUser = userOf(restored)
    this.#hold({
      ...restored,
      did: getDeviceID(),
      version: getVersion(),
      biz_type: Number.parseInt(env.LOGIN_BIZ_TYPE ?? '', 10) || 0,
    })
  }

  #hold(info: LoginInfo) {
    this.#info = info
    for (const token of [info.short_token, info.long_token, info.jwt_token]) keepSecret(token)
  }

  async #restore(): Promise<LoginInfo> {
    try {
      const { encrypted, ...plain } = storage.get('loginInfo')
      if (encrypted === undefined) {
        const info = withToken(plain)
        if (Object.keys(plain).length > 0) this.#write(info)
        return info
      }
      const { result, shouldReEncrypt } = await safeStorage.decryptStringAsync(
        Buffer.from(encrypted, 'base64'),
      )
      const info = withToken(JSON.parse(result))
      if (shouldReEncrypt) this.#write(info)
      return info
    } catch {
      // The record stays where it is: a key ring that is locked today may open at the next start.
      logger.error('The stored sign-in cannot be read')
      return withToken({})
    }
  }

  async #write(info: LoginInfo) {
    const write = ++this.#writes
    const stored = await encrypt(info)
    if (write !== this.#writes) return
    try {
      this.#store(stored, userOf(info))
    } catch (error) {
      logger.error('The sign-in cannot be stored', error)
      // By the end a full disk may have room again.
      lastTasks.add(this.#writeAgain)
    }
  }

  #store(stored: StoredLoginInfo, user: string | undefined) {
    try {
      storage.set('loginInfo', stored)
      this.#storedUser = user
    } catch (error) {
      // Whoever was signed in before must not come back at the next start.
      if (this.#storedUser !== user) storage.forget('loginInfo')
      throw error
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

function withToken(fields: Partial<LoginInfo>): LoginInfo {
  return { jwt_token: '', long_token: '', ...fields, token: genToken(fields) }
}

const userOf = ({ uid }: LoginInfo) => (uid === undefined ? undefined : String(uid))

export const loginRecord = new LoginRecord()
