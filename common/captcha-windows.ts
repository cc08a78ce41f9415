import type { WindowName } from './ipc/window'

const CAPTCHA_WINDOWS: readonly string[] = ['loginBox', 'createChannel'] satisfies WindowName[]

/** Whether the window runs the captcha vendor's scripts. */
export const hasCaptcha = (windowName: string) => CAPTCHA_WINDOWS.includes(windowName)
