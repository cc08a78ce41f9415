import { integerOf } from './engine-values'

export interface SendFailure {
  /** -1 where the error has none. */
  code: number
  message: string
}

const isProgramError = (error: unknown) => error instanceof Error && error.name !== 'Error'

/** Engine and upload errors end their text with a hyphen and the code, which is not for users. */
export function toSendFailure(error: unknown): SendFailure {
  // Like "Unexpected token": the log has it, and nobody who writes a message can use it.
  if (isProgramError(error)) return { code: -1, message: '发送失败, 请稍后再试' }
  const { code: own, message = '' } = (error ?? {}) as { code?: unknown; message?: string }
  const [, text = message, ending] = /^(.*?)-(-?\d+)$/s.exec(message) ?? []
  const code = integerOf(own) ?? integerOf(ending) ?? -1
  return { code, message: code === integerOf(ending) ? text : message }
}
