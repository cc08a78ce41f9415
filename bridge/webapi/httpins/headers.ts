/** Of these the first value holds. */
const ignoreDuplicateOf = new Set([
  'age',
  'authorization',
  'content-length',
  'content-type',
  'etag',
  'expires',
  'from',
  'host',
  'if-modified-since',
  'if-unmodified-since',
  'last-modified',
  'location',
  'max-forwards',
  'proxy-authorization',
  'referer',
  'retry-after',
  'user-agent',
])

export function parseHeaders(text: string): Record<string, string | string[]> {
  const headers: Record<string, string | string[]> = {}
  for (const line of text.split('\n')) {
    const colon = line.indexOf(':')
    const name = line.slice(0, colon).trim().toLowerCase()
    const value = line.slice(colon + 1).trim()
    const earlier = headers[name]
    if (colon < 0 || !name || (earlier && ignoreDuplicateOf.has(name))) continue
    if (name === 'set-cookie') headers[name] = [...(earlier ?? []), value]
    else headers[name] = earlier ? `${earlier}, ${value}` : value
  }
  return headers
}

/** Gives the header exactly this name, however its letters were written. */
export function normalizeHeaderName(headers: Record<string, string>, name: string): void {
  for (const [given, value] of Object.entries(headers)) {
    if (given === name || given.toLowerCase() !== name.toLowerCase()) continue
    delete headers[given]
    headers[name] = value
  }
}
