import { combine } from '@atlaskit/pragmatic-drag-and-drop/combine'
import { draggable, dropTargetForElements } from '@atlaskit/pragmatic-drag-and-drop/element/adapter'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { OrderMove } from './order-moves'

/** A group's header, or a room in its group. */
export type Dragged = { kind: 'group'; id: number } | { kind: 'room'; id: number; groupId: number }

export type DropSide = 'before' | 'after' | 'into' | undefined

const isDragged = (data: Record<string | symbol, unknown>): data is Dragged & typeof data =>
  data.kind === 'group' || data.kind === 'room'

/** Where a drop here would put it, or nothing where it can't go. */
export function toMove(dragged: Dragged, over: Dragged, side: 'before' | 'after') {
  if (dragged.id === over.id && dragged.kind === over.kind) return undefined
  if (dragged.kind === 'group') {
    const target = over.kind === 'group' ? over.id : over.groupId
    if (target === dragged.id || (target === 0 && side === 'before')) return undefined
    return { kind: 'group', id: dragged.id, side, target } satisfies OrderMove
  }
  return over.kind === 'group'
    ? ({ kind: 'room', id: dragged.id, groupId: over.id } satisfies OrderMove)
    : ({
        kind: 'room',
        id: dragged.id,
        groupId: over.groupId,
        side,
        target: over.id,
      } satisfies OrderMove)
}

interface Options {
  what: Dragged
  isEnabled: boolean
  onMove: (move: OrderMove) => void
}

/** Lets a row be dragged, and others be dropped on it. Tells where a drop would go. */
export function useDragging({ what, isEnabled, onMove }: Options) {
  const element = useRef<HTMLDivElement>(null)
  const [isDragging, setDragging] = useState(false)
  const [dropSide, setDropSide] = useState<DropSide>()
  const drop = useEffectEvent(onMove)
  const getWhat = useEffectEvent(() => ({ ...what }))
  const { kind, id } = what
  useEffect(() => {
    const row = element.current
    if (!row || !isEnabled) return
    const sideAt = (y: number): 'before' | 'after' => {
      const { top, height } = row.getBoundingClientRect()
      return y < top + height / 2 ? 'before' : 'after'
    }
    const follow = (source: Record<string | symbol, unknown>, y: number) => {
      const side = sideAt(y)
      const move = isDragged(source) ? toMove(source, getWhat(), side) : undefined
      const isInto = move?.kind === 'room' && move.target === undefined
      setDropSide(isInto ? 'into' : move && side)
    }
    const canDrag = kind === 'room' || id !== 0
    return combine(
      ...(canDrag
        ? [
            draggable({
              element: row,
              getInitialData: () => getWhat(),
              onDragStart: () => setDragging(true),
              onDrop: () => setDragging(false),
            }),
          ]
        : []),
      dropTargetForElements({
        element: row,
        canDrop: ({ source }) => isDragged(source.data),
        onDrag: ({ source, location }) => follow(source.data, location.current.input.clientY),
        onDragLeave: () => setDropSide(undefined),
        onDrop({ source, location }) {
          setDropSide(undefined)
          if (!isDragged(source.data)) return
          const move = toMove(source.data, getWhat(), sideAt(location.current.input.clientY))
          if (move) drop(move)
        },
      }),
    )
  }, [isEnabled, kind, id])
  return { element, isDragging, dropSide }
}
