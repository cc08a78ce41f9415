import type {} from '#bridge/globals'

let isAsked = false

/**
 * Opens the sign-in window, unless an earlier call still waits for it. A late answer to a call of an
 * earlier sign-in, or with a token that has been renewed since, says nothing about the user's own.
 */
export async function needSignIn(refusedToken: string): Promise<void> {
  if (isAsked) return
  isAsked = true
  try {
    if ((await login.getToken()) === refusedToken) await login.showLogin()
  } catch (error) {
    console.warn('The sign-in window', error)
  } finally {
    isAsked = false
  }
}
