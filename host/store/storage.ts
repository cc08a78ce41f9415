import { join } from 'node:path'
import { getUserDataDir } from './data-folders'
import { KeyValueStore } from './key-value-store'

interface StoredValues {
  /** The sign-in record. Its owner encrypts the tokens before they come here. */
  loginInfo: Record<string, unknown>
}

export const storage = new KeyValueStore<StoredValues>(
  () => join(getUserDataDir(), 'storage.json'),
  { loginInfo: {} },
)
