import { type ComponentProps, useLayoutEffect, useRef } from 'react'

/** Drawn in full, a larger picture takes gigabytes. */
export const MOST_PIXELS = 100_000_000

/** Each step of a larger GIF would hold the page up again. */
const MOST_MOVING = 1920 * 1080

const pixelsOf = ({ naturalWidth, naturalHeight }: HTMLImageElement) => naturalWidth * naturalHeight

interface ForeignPictureProps extends ComponentProps<'img'> {
  /** Fewer pixels where one message can bring dozens of pictures. */
  most?: number
}

/**
 * A picture whose address somebody else may have chosen. A hundred bytes can hold one that keeps the page
 * busy for minutes, so it stays hidden until its size is known. One that is too large counts as broken.
 */
export function ForeignPicture({
  most = MOST_PIXELS,
  onLoad,
  onError,
  ...picture
}: ForeignPictureProps) {
  const element = useRef<HTMLImageElement>(null)
  const showMeasured = (picture: HTMLImageElement) => {
    const pixels = pixelsOf(picture)
    picture.style.setProperty('image-animation', pixels > MOST_MOVING ? 'stopped' : '')
    picture.style.visibility = picture.complete && pixels <= most ? '' : 'hidden'
  }
  // What the page still has is there at once.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another address brings another picture
  useLayoutEffect(() => {
    if (element.current) showMeasured(element.current)
  }, [picture.src])
  return (
    // biome-ignore lint/a11y/useAltText: whoever uses it says what it shows
    <img
      {...picture}
      ref={element}
      onLoad={(event) => {
        showMeasured(event.currentTarget)
        if (pixelsOf(event.currentTarget) > most) onError?.(event)
        else onLoad?.(event)
      }}
      onError={onError}
    />
  )
}
