import { join } from 'node:path'
import type { LoginInfo } from '#common/channels/sign-in'
import { getUserDataDir } from './data-folders'
import { KeyValueStore } from './key-value-store'

interface StoredValues {
  /** The sign-in record. Its owner encrypts the tokens before they come here. */
  loginInfo: Partial<LoginInfo>
}

export const storage = new KeyValueStore<StoredValues>(
  () => join(getUserDataDir(), 'storage.json'),
  { loginInfo: {} },
)
