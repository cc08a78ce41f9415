import { join } from 'node:path'
import type { CookiesSetDetails } from 'electron'
import type { LoginInfo } from '#common/ipc/sign-in'
import { getUserDataDir } from './data-folders'
import { KeyValueStore } from './key-value-store'

/** The encrypted record, or one that was stored before records were encrypted. */
export type StoredLoginInfo = Partial<LoginInfo> & { encrypted?: string }

interface StoredValues {
  /** Only `loginRecord` reads and writes it. */
  loginInfo: StoredLoginInfo
  /** Where the passport's cookies lie, among those of the platform's other sites. */
  passportCookies: Omit<CookiesSetDetails, 'value'>[]
}

export const storage = new KeyValueStore<StoredValues>(
  () => join(getUserDataDir(), 'storage.json'),
  { loginInfo: {}, passportCookies: [] },
)
