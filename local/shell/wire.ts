/**
 * Turns values into JSON texts and back, so that they can pass between host and pages. encode
 * packs a value recursively into a tree that JSON can hold, with tagged arrays for what JSON has
 * no form for; decode parses the text and unpacks that tree. Both halves must know the same kinds,
 * as unpack throws on a kind it doesn't know. No state is kept from one call to the next.
 */
export interface Wire {
  encode(value: unknown): string
  decode(text: string): unknown
}

/**
 * Carries values between host and pages as texts, by the rules of structured cloning: bytes, dates,
 * maps and 64-bit integers arrive as such, prototypes are dropped, functions are refused.
 *
 * The function is also handed to pages as its own source text, so it uses nothing from outside.
 */
export function createWire(): Wire {
  // A value that JSON has no form for travels as [TAG, kind, content].
  const TAG = '\u0000'

  function toBase64(bytes: Uint8Array): string {
    let text = ''
    // Each byte becomes an argument of its own, and engines limit how many a call may have. In
    // steps of 32,768, an array of 70,000 bytes takes three rounds.
    for (let start = 0; start < bytes.length; start += 0x8000) {
      text += String.fromCharCode(...bytes.subarray(start, start + 0x8000))
    }
    return btoa(text)
  }

  function fromBase64(text: string): Uint8Array {
    const binary = atob(text)
    const bytes = new Uint8Array(binary.length)
    for (let index = 0; index < binary.length; index++) bytes[index] = binary.charCodeAt(index)
    return bytes
  }

  function pack(value: unknown, parents: readonly unknown[]): unknown {
    switch (typeof value) {
      case 'string':
      case 'boolean':
        return value
      case 'number':
        // JSON would write -0 as 0, and NaN and the infinities as null. As texts such as
        // "-Infinity" they come back through Number.
        if (Object.is(value, -0)) return [TAG, 'number', '-0']
        return Number.isFinite(value) ? value : [TAG, 'number', `${value}`]
      case 'undefined':
        return [TAG, 'undefined']
      case 'bigint':
        return [TAG, 'bigint', value.toString()]
      case 'function':
      case 'symbol':
        throw new Error('An object could not be cloned.')
    }
    if (value === null || value === undefined) return null
    // Holds the path from the root down to here, not all that was seen. A cycle is refused, but an
    // object that stands in two fields passes and arrives as two copies.
    if (parents.includes(value)) throw new Error('An object could not be cloned.')
    const inner = [...parents, value]
    const packAll = (values: Iterable<unknown>) => Array.from(values, (item) => pack(item, inner))
    // An array that itself begins with the tag would be taken for a packed value, so it is wrapped
    // once more as kind 'array'.
    if (Array.isArray(value))
      return value[0] === TAG ? [TAG, 'array', packAll(value)] : packAll(value)
    switch (Object.prototype.toString.call(value)) {
      case '[object Date]':
        return [TAG, 'date', (value as Date).getTime()]
      case '[object Map]':
        return [TAG, 'map', packAll(value as Map<unknown, unknown>)]
      case '[object Set]':
        return [TAG, 'set', packAll(value as Set<unknown>)]
      case '[object ArrayBuffer]':
        return [TAG, 'buffer', toBase64(new Uint8Array(value as ArrayBuffer))]
      case '[object Error]': {
        const { name, message, stack } = value as Error
        return [TAG, 'error', { name, message, stack }]
      }
      case '[object Promise]':
      case '[object WeakMap]':
      case '[object WeakSet]':
        throw new Error('An object could not be cloned.')
    }
    if (ArrayBuffer.isView(value)) {
      // A view may cover just a part of its buffer. Offset and length keep the rest of the buffer
      // from travelling along.
      const bytes = new Uint8Array(value.buffer, value.byteOffset, value.byteLength)
      // Pages have no Buffer, so Node's own kind goes as the Uint8Array it extends.
      const kind = value.constructor.name === 'Buffer' ? 'Uint8Array' : value.constructor.name
      return [TAG, 'view', { kind, bytes: toBase64(bytes) }]
    }
    const record: Record<string, unknown> = {}
    for (const key of Object.keys(value)) {
      record[key] = pack((value as Record<string, unknown>)[key], inner)
    }
    return record
  }

  function unpack(value: unknown): unknown {
    if (typeof value !== 'object' || value === null) return value
    if (!Array.isArray(value)) {
      // In place: a new record would take a "__proto__" of its own for its prototype.
      const record = value as Record<string, unknown>
      for (const key of Object.keys(record)) record[key] = unpack(record[key])
      return record
    }
    if (value[0] !== TAG) return value.map(unpack)
    const [, kind, content] = value
    switch (kind) {
      case 'undefined':
        return undefined
      case 'number':
        return Number(content)
      case 'bigint':
        return BigInt(content)
      case 'date':
        // An invalid date has the time NaN, which JSON turns into null. Passing null on would give
        // 1970 instead of an invalid date.
        return new Date(content ?? Number.NaN)
      case 'array':
        return content.map(unpack)
      case 'map':
        return new Map(content.map(unpack) as [unknown, unknown][])
      case 'set':
        return new Set(content.map(unpack))
      case 'buffer':
        return fromBase64(content).buffer
      case 'error':
        return Object.assign(new Error(content.message), {
          name: content.name,
          stack: content.stack,
        })
      case 'view': {
        const { buffer } = fromBase64(content.bytes)
        const View = (globalThis as Record<string, unknown>)[content.kind] as
          | (new (
              buffer: ArrayBufferLike,
            ) => unknown)
          | undefined
        return View ? new View(buffer) : new Uint8Array(buffer)
      }
    }
    throw new Error(`Unknown kind of value: ${kind}`)
  }

  return {
    encode: (value) => JSON.stringify(pack(value, [])),
    decode: (text) => unpack(JSON.parse(text)),
  }
}
