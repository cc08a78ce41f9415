/** What every answer of the web API looks like; error 0 is success. */
export interface Envelope {
  error: number
  msg: string
  data: unknown
}

export const success = (data: unknown = null): Envelope => ({ error: 0, msg: '', data })

/** Thrown by a route to answer with an error of the web API, which is no HTTP error. */
export class Refusal extends Error {
  constructor(
    readonly error: number,
    msg: string,
    readonly data: unknown = null,
  ) {
    super(msg)
  }

  get envelope(): Envelope {
    return { error: this.error, msg: this.message, data: this.data }
  }
}

export const SIGN_IN_NEEDED = 902
export const BAD_REQUEST = 400
export const NOT_ALLOWED = 403
