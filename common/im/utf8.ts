const encoder = new TextEncoder()
const decoder = new TextDecoder()

/** Bytes in a buffer of their own: a small `Buffer` would take its neighbours along to the page. */
export const toBytes = (text: string) => encoder.encode(text)

/** Empty for missing bytes. */
export const toText = (bytes?: Uint8Array) => decoder.decode(bytes)
