import { type ComponentProps, useLayoutEffect, useRef } from 'react'

/** Drawn in full, a larger picture takes gigabytes. */
export const MOST_PIXELS = 100_000_000

const isHuge = ({ naturalWidth, naturalHeight }: HTMLImageElement) =>
  naturalWidth * naturalHeight > MOST_PIXELS

function showMeasured(picture: HTMLImageElement) {
  picture.style.visibility = picture.complete && !isHuge(picture) ? '' : 'hidden'
}

/**
 * A picture whose address somebody else may have chosen. A hundred bytes can hold one that keeps the page
 * busy for minutes, so it stays hidden until its size is known. One that is too large counts as broken.
 */
export function ForeignPicture({ onLoad, onError, ...picture }: ComponentProps<'img'>) {
  const element = useRef<HTMLImageElement>(null)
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
        if (isHuge(event.currentTarget)) onError?.(event)
        else onLoad?.(event)
      }}
      onError={onError}
    />
  )
}
