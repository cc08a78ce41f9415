import type { LoginInfo } from '../ipc/sign-in'

type TokenParts = Partial<
  Pick<LoginInfo, 'uid' | 'biz_type' | 'short_token' | 'client_type' | 'long_token_id'>
>

/** The token that requests carry. It is empty when nobody is signed in. */
export const genToken = ({
  uid,
  biz_type,
  short_token,
  client_type,
  long_token_id,
}: TokenParts): string =>
  [uid, biz_type, short_token, client_type, long_token_id]
    .filter((part) => part && part !== '0')
    .join('_')

/**
 * What `genToken` has put together of five parts.
 * @offered
 */
export function parseToken(token: string) {
  const [uid, biz_type, short_token, client_type, long_token_id] = token.split('_')
  return { uid, biz_type, short_token, client_type, long_token_id }
}
