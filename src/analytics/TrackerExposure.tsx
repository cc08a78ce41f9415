import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { zvsub2 } from './stream-dots'

interface TrackerExposureProps {
  children: ReactNode
  /** Sent when the child comes into view. */
  exposureInfo?: Record<string, unknown>
  exportCallback?: () => void
  /** Only the first time. */
  onceExport?: boolean
}

const watched = new Map<Element, () => void>()
let observer: IntersectionObserver | undefined

/** Calls back whenever more than half of the element comes into view. */
export function watchExposure(element: Element, onSeen: () => void): () => void {
  observer ??= new IntersectionObserver(
    (changes) => {
      for (const { intersectionRatio, target } of changes) {
        if (intersectionRatio > 0.5) watched.get(target)?.()
      }
    },
    { threshold: 0.5001 },
  )
  watched.set(element, onSeen)
  observer.observe(element)
  return () => {
    watched.delete(element)
    observer?.unobserve(element)
  }
}

/** Tells when more than half of its only child has come into view. */
export function TrackerExposure({
  children,
  exposureInfo,
  exportCallback,
  onceExport = true,
}: TrackerExposureProps) {
  const frame = useRef<HTMLDivElement>(null)
  const tell = useEffectEvent(() => {
    exportCallback?.()
    if (exposureInfo) zvsub2(exposureInfo)
  })
  useEffect(() => {
    const child = frame.current?.firstElementChild
    if (!child) return
    const end = watchExposure(child, () => {
      if (onceExport) end()
      tell()
    })
    return end
  }, [onceExport])
  return (
    <div ref={frame} style={{ display: 'contents' }}>
      {children}
    </div>
  )
}
