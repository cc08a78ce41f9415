import type {} from '#bridge/globals'

let isAsked = false

/** Opens the sign-in window, unless an earlier call still waits for it. */
export async function needSignIn(): Promise<void> {
  if (isAsked) return
  isAsked = true
  try {
    await login.showLogin()
  } catch (error) {
    console.warn('The sign-in window', error)
  } finally {
    isAsked = false
  }
}
