import { integerOf } from './engine-values'

export interface SendFailure {
  /** -1 where the error has none. */
  code: number
  message: string
}

/** Engine and upload errors end their text with a hyphen and the code, which is not for users. */
export function toSendFailure(error: unknown): SendFailure {
  const { code: own, message = '' } = (error ?? {}) as { code?: unknown; message?: string }
  const [, text = message, ending] = /^(.*?)-(-?\d+)$/s.exec(message) ?? []
  const code = integerOf(own) ?? integerOf(ending) ?? -1
  return { code, message: code === integerOf(ending) ? text : message }
}
