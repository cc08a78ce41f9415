import { useEffect, useState } from 'react'
import { LatestLoad } from '../../services/latest-load'

/** The length of a text: by the server's measure, or without one in characters. */
export function useMeasured(text: string, measure?: (text: string) => Promise<number>): number {
  const [measured, setMeasured] = useState(0)
  const [measurements] = useState(() => new LatestLoad())
  useEffect(() => {
    if (!measure) return
    const isWanted = measurements.start()
    measure(text).then((length) => isWanted() && setMeasured(length))
  }, [text, measure, measurements])
  return measure ? measured : text.length
}
