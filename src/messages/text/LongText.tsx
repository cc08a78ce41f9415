import { memo, useEffect, useMemo, useState } from 'react'
import { toChunks } from './chunks'
import type { TextPayloadPart } from './parts'
import { type HandleItemClick, TextPayloadArray } from './TextPayloadArray'

interface LongTextProps {
  parts: readonly TextPayloadPart[]
  onClick: HandleItemClick
}

/** Draws a text that may be endless, chunk after chunk. */
export function LongText({ parts, onClick }: LongTextProps) {
  const chunks = useMemo(() => toChunks(parts), [parts])
  const [shown, setShown] = useState(1)
  useEffect(() => {
    if (shown >= chunks.length) return
    const timer = setTimeout(() => setShown(shown + 1))
    return () => clearTimeout(timer)
  }, [shown, chunks])
  return chunks.slice(0, shown).map((chunk, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: chunks stay in their order
    <Chunk key={index} parts={chunk} onClick={onClick} />
  ))
}

const Chunk = memo(function Chunk({ parts, onClick }: LongTextProps) {
  return <TextPayloadArray array={parts} handleItemClick={onClick} />
})
