export interface SignatureInput {
  /** Request path without its leading "/". */
  path: string
  /** Query and body as JSON texts, absent where the request has none. */
  queryJson?: string
  bodyJson?: string
  env: string
}

/** Signature that a request carries in its fields of the same names. */
export interface AuthSignature {
  aid: string
  time: number
  auth: string
}

export interface SignEngine {
  generateAuth(input: SignatureInput): AuthSignature | Promise<AuthSignature>
}
