import { isPlainObject } from 'es-toolkit'
import type { LoginInfo } from '#common/ipc/sign-in'

/**
 * What the passport hands out, as fields of the sign-in record. Nothing without the record that says
 * who the user is; tokens that are missing are left out.
 */
export function toLoginFields(data: unknown): Partial<LoginInfo> | undefined {
  if (!isPlainObject(data) || !isPlainObject(data.short_token)) return undefined
  const { short_token, long_token, jwt_token } = data
  return {
    ...short_token,
    ...(isToken(long_token) && { long_token }),
    ...(isToken(jwt_token) && { jwt_token }),
  }
}

const isToken = (value: unknown) => typeof value === 'string' && value !== ''
