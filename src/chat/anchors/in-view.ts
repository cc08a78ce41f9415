const ENOUGH = 0.5
/** Tall rows get there in smaller steps: they may fill the list with a part of themselves. */
const STEPS = [0.1, 0.2, 0.3, 0.4, ENOUGH]

/** Tells once the reader sees the row: half of it, or as much as fills half of the list. */
export function whenInView(row: HTMLElement, onSeen: () => void): () => void {
  const isSeen = ({ intersectionRatio, intersectionRect, rootBounds }: Entry) =>
    intersectionRatio >= ENOUGH ||
    (rootBounds !== null && intersectionRect.height >= rootBounds.height * ENOUGH)
  const observer = new IntersectionObserver(
    (changes) => {
      if (!changes.some(isSeen)) return
      observer.disconnect()
      onSeen()
    },
    { root: row.closest('#MessageList'), threshold: STEPS },
  )
  observer.observe(row)
  return () => observer.disconnect()
}

type Entry = IntersectionObserverEntry
