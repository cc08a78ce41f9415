/** Frame headers have the markers from FFC0 to FFCF, but for these. */
const NO_FRAMES = [0xffc4, 0xffc8, 0xffcc]

/**
 * The size of a JPEG, by its first bytes. Where a marker is missing, decoders look for the next one and may
 * find another size: such a picture has none here.
 */
export function jpegSize(bytes: Uint8Array): { width: number; height: number } | undefined {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  try {
    if (view.getUint16(0) !== 0xffd8) return undefined
    for (let at = 2; ; at += 2 + view.getUint16(at + 2)) {
      // Any number of FFs may stand before a marker.
      while (view.getUint16(at) === 0xffff) at++
      const marker = view.getUint16(at)
      // Those from FFD0 to FFD9 have no length.
      if (marker < 0xffc0 || (marker >= 0xffd0 && marker <= 0xffd9)) return undefined
      if (marker <= 0xffcf && !NO_FRAMES.includes(marker)) {
        return { width: view.getUint16(at + 7), height: view.getUint16(at + 5) }
      }
    }
  } catch {
    // The bytes end within the header.
    return undefined
  }
}
