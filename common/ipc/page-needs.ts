import type { AuthSignature, SignatureInput } from '../engines/sign'

/** What a page needs of the system but can't do from its sandbox, and the host of a page. */
export const PAGE_NEEDS = {
  GENERATE_AUTH: 'auth:generateAuth',
  COPY_TEXT: '@bridge/copyText',
  PICTURE_AS_DATA_URL: 'base-get-base64-by-url',
} as const

export interface PageNeedCalls {
  [PAGE_NEEDS.GENERATE_AUTH]: (input: SignatureInput) => AuthSignature
  [PAGE_NEEDS.COPY_TEXT]: (text: string) => void
}

export interface PageNeedSends {
  [PAGE_NEEDS.PICTURE_AS_DATA_URL]: Record<string, string>
}

export interface PageNeedEvents {
  [PAGE_NEEDS.PICTURE_AS_DATA_URL]: { url: string }
}
