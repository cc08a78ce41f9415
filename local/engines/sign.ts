import type { SignEngine } from '#common/engines/sign'
import { sign } from './signature'

/**
 * Equal requests of the same second get equal signatures: the web API client joins identical
 * requests in flight, and the signature is part of what it compares.
 */
export const generateAuth = ((input) => {
  const signer = { aid: 'local', time: Math.floor(Date.now() / 1000) }
  const fields = { ...parseFields(input.queryJson), ...parseFields(input.bodyJson) }
  return { ...signer, auth: sign(withoutHost(input.path), fields, signer) }
}) satisfies SignEngine['generateAuth']

const parseFields = (json?: string): object => (json ? JSON.parse(json) : {})

/** A request to a full address arrives as that address without its first letter. */
const withoutHost = (path: string) => path.replace(/^\w+:\/\/[^/]+\//, '')
