import type {} from '#bridge/globals'

let isAsked = false
/** Came for a refused token. If it is refused as well, only the user can help. */
let replacement = ''

/**
 * Opens the sign-in window, unless an earlier call still waits for it or a new token helps. A late
 * answer to a call of an earlier sign-in, or with a token that has been renewed since, says nothing
 * about the user's own.
 */
export async function needSignIn(refusedToken: string): Promise<void> {
  if (isAsked) return
  isAsked = true
  try {
    if ((await login.getToken()) !== refusedToken) return
    if (refusedToken === replacement || !(await renew(refusedToken))) await login.showLogin()
  } catch (error) {
    console.warn('The sign-in window', error)
  } finally {
    isAsked = false
  }
}

/** Whether the user is still signed in. He is while the passport gives no answer. */
async function renew(refusedToken: string): Promise<boolean> {
  const { token, isRenewable } = await login.refreshTokenOnce()
  if (token !== refusedToken) replacement = token
  return Boolean(token) && isRenewable
}
