/** What the page sends to the captcha's frame, with a port for everything that follows. */
export interface CaptchaStart {
  version: 'v3' | 'v4'
  /** Address of the vendor's script. */
  script: string
  /** The vendor's. */
  options: object
}

export type CaptchaOrder = 'show' | 'reset'

export interface CaptchaNews {
  event: 'built' | 'missing' | 'ready' | 'success' | 'error' | 'close'
  /** Comes from the vendor's script. */
  value?: unknown
}
