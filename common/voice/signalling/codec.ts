import { PbfReader, PbfWriter } from 'pbf'

/** Gives the bytes of a message: `encode(writeMuteRequest, { … })`. */
export function encode<Message>(
  write: (message: Message, writer: PbfWriter) => void,
  message: NoInfer<Message>,
): Uint8Array<ArrayBuffer> {
  const writer = new PbfWriter(new Uint8Array(256))
  write(message, writer)
  return new Uint8Array(writer.finish())
}

/** Reads a message: `decode(readMuteResponse, bytes)`. Throws where the bytes are none. */
export function decode<Message>(
  read: (reader: PbfReader) => Message,
  bytes: Uint8Array | ArrayBuffer,
): Message {
  const reader = new PbfReader(bytes)
  const message = read(reader)
  if (reader.pos > reader.length) throw new RangeError('The message ends too early')
  return message
}

const encoder = new TextEncoder()
const decoder = new TextDecoder()

export const textToBytes = (text: string): Uint8Array => encoder.encode(text)

/** The text of a bytes field, which is undefined where the message has none. */
export const bytesToText = (bytes: Uint8Array | undefined) => decoder.decode(bytes)
