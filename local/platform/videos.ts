import { randomUUID } from 'node:crypto'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { media } from './seeds/media'

/** Lets one user bring in one file, which becomes a video once he saves it. */
interface Permit {
  uid: number
  signature: string
  /** File in the store, once it has come. */
  fileId?: string
}

/** Videos as files, and who may add one. */
export class VideoStore {
  #permits = new Map<string, Permit>()

  constructor(readonly folder: string) {
    mkdirSync(folder, { recursive: true })
    for (const [name, bytes] of media) {
      if (name.endsWith('.mp4')) writeFileSync(join(folder, name), bytes)
    }
  }

  /** The key of the permit, and the signature that the upload needs. */
  permit(uid: number): { key: string; signature: string } {
    const [key, signature] = [randomUUID(), randomUUID()]
    this.#permits.set(key, { uid, signature })
    return { key, signature }
  }

  /** Answers nothing for a signature that is unknown or used, and for bytes that are no video. */
  add(signature: string, bytes: Buffer): string | undefined {
    const permit = [...this.#permits.values()].find((each) => each.signature === signature)
    const ending = endingFor(bytes)
    if (!permit || permit.fileId || !ending) return undefined
    permit.fileId = `${randomUUID()}.${ending}`
    writeFileSync(join(this.folder, permit.fileId), bytes)
    return permit.fileId
  }

  /** Whether this user brought in the file with the permit of this key. */
  isOwn(uid: number, key: string, fileId: string): boolean {
    const permit = this.#permits.get(key)
    return permit?.uid === uid && permit.fileId === fileId
  }
}

function endingFor(bytes: Buffer): 'mp4' | 'webm' | undefined {
  if (bytes.toString('latin1', 4, 8) === 'ftyp') return 'mp4'
  return bytes.length > 4 && bytes.readUInt32BE(0) === 0x1a45dfa3 ? 'webm' : undefined
}
