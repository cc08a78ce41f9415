import type { CropperInput } from '#common/ipc/general'

/** The proportions of the crop box. Without any to keep to, NaN leaves them to the user. */
export function cropRatio({ width = 0, height = 0 }: Partial<CropperInput>): number {
  return width > 0 && height > 0 ? width / height : Number.NaN
}

/** What the cropped picture is written as. */
export function outputType({ imageType }: Partial<CropperInput>): string {
  return !imageType || imageType === 'image/webp' ? 'image/jpeg' : imageType
}
