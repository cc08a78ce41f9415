import type { DeepPartial } from 'pbf'
import { decode, encode } from './codec'
import { type RpcMeta, readRpcMeta, writeRpcMeta } from './schema.js'

const HEADER_SIZE = 24
/** "SOFA", as it stands in the frame. */
const MAGIC = 0x41464f53

/** One message of a socket: sizes, meta and body. */
export function encodeFrame(
  meta: DeepPartial<RpcMeta>,
  body: Uint8Array | undefined,
): Uint8Array<ArrayBuffer> {
  const metaBytes = encode(writeRpcMeta, meta)
  const bodySize = body?.length ?? 0
  const size = metaBytes.length + bodySize
  const frame = new Uint8Array(HEADER_SIZE + size)
  const header = new DataView(frame.buffer)
  header.setUint32(0, MAGIC, true)
  header.setUint32(4, metaBytes.length, true)
  header.setBigUint64(8, BigInt(bodySize), true)
  header.setBigUint64(16, BigInt(size), true)
  frame.set(metaBytes, HEADER_SIZE)
  if (body) frame.set(body, HEADER_SIZE + metaBytes.length)
  return frame
}

/** Undefined for anything that is no frame. */
export function decodeFrame(
  frame: Uint8Array | ArrayBuffer,
): { meta: RpcMeta; body: Uint8Array } | undefined {
  const bytes = frame instanceof Uint8Array ? frame : new Uint8Array(frame)
  if (bytes.length < HEADER_SIZE) return undefined
  const header = new DataView(bytes.buffer, bytes.byteOffset, HEADER_SIZE)
  const bodyStart = HEADER_SIZE + header.getUint32(4, true)
  if (header.getUint32(0, true) !== MAGIC || bodyStart > bytes.length) return undefined
  try {
    const meta = decode(readRpcMeta, bytes.subarray(HEADER_SIZE, bodyStart))
    return { meta, body: bytes.subarray(bodyStart) }
  } catch {
    return undefined
  }
}
