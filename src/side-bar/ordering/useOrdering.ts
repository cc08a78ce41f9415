import { combine } from '@atlaskit/pragmatic-drag-and-drop/combine'
import {
  draggable,
  dropTargetForElements,
  monitorForElements,
} from '@atlaskit/pragmatic-drag-and-drop/element/adapter'
import { autoScrollForElements } from '@atlaskit/pragmatic-drag-and-drop-auto-scroll/element'
import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useService } from '../../services/service-look-up'
import { type SideBarRow, toKey } from '../sub-channels/rows'
import { type Drop, toDrop } from './drops'
import { SubChannelOrderServices } from './sub-channel-order'

const KEY = 'sideBarRow'

/** Whoever lets go earlier of what he has pressed clicks it, with a hand that isn't still. */
const SHORTEST_DRAG = 300

/** The drag itself holds something of its own below the pointer. */
const controlAt = ({ clientX, clientY }: { clientX: number; clientY: number }) =>
  document
    .elementsFromPoint(clientX, clientY)
    .find((element) => element instanceof HTMLButtonElement)

interface Options {
  firstChannelId: number
  rows: readonly SideBarRow[]
  /** Whether the user may arrange this channel. */
  isEnabled: boolean
  scroller: RefObject<HTMLElement | null>
}

/**
 * Rows of the list can be dragged to other places. The list itself follows the drag: the row under
 * the pointer at its begin may leave the page on the way.
 */
export function useOrdering({ firstChannelId, rows, isEnabled, scroller }: Options) {
  const order = useService(SubChannelOrderServices)
  const [dragged, setDragged] = useState<string>()
  const [drop, setDrop] = useState<Drop>()
  const find = (key: unknown) => rows.find((row) => toKey(row) === key)

  /** The space below the list belongs to its last row. */
  const rowAt = (target: Element | undefined, pointer: number) => {
    if (target !== scroller.current) return target
    const last = [...(target?.querySelectorAll('[data-key]') ?? [])].at(-1)
    return last && pointer > last.getBoundingClientRect().bottom ? last : undefined
  }
  const findDrop = useEffectEvent(
    (source: Record<string, unknown>, place: Element | undefined, pointer: number) => {
      const target = rowAt(place, pointer)
      const from = find(source[KEY])
      const over = find(target?.getAttribute('data-key'))
      if (!from || !over || !target) return undefined
      const { top, height } = target.getBoundingClientRect()
      const half = pointer < top + height / 2 ? 'before' : 'after'
      const found = toDrop(rows, from, over, half, order.hasTop(firstChannelId))
      return found && order.changes(firstChannelId, found.move) ? found : undefined
    },
  )
  const finish = useEffectEvent((found: Drop | undefined) => {
    setDragged(undefined)
    setDrop(undefined)
    if (found) order.move(firstChannelId, found.move)
  })
  useEffect(() => {
    const element = scroller.current
    if (!element || !isEnabled) return
    return combine(
      autoScrollForElements({ element }),
      dropTargetForElements({ element }),
      monitorForElements({
        canMonitor: ({ source }) => KEY in source.data,
        onDragStart: ({ source }) => setDragged(String(source.data[KEY])),
        onDrag({ source, location: { current } }) {
          const found = findDrop(
            source.data,
            current.dropTargets[0]?.element,
            current.input.clientY,
          )
          setDrop((before) =>
            before?.key === found?.key && before?.at === found?.at ? before : found,
          )
        },
        onDrop({ source, location: { current } }) {
          finish(findDrop(source.data, current.dropTargets[0]?.element, current.input.clientY))
        },
      }),
    )
  }, [isEnabled, scroller])
  return { dragged, drop }
}

/** Gives a row's element to the drag. */
export function useMovableRow(row: SideBarRow, isEnabled: boolean) {
  const element = useRef<HTMLDivElement>(null)
  const key = toKey(row)
  useEffect(() => {
    if (!element.current || !isEnabled) return
    let start = 0
    return combine(
      dropTargetForElements({ element: element.current }),
      draggable({
        element: element.current,
        getInitialData: () => ({ [KEY]: key }),
        onDragStart() {
          start = performance.now()
        },
        onDrop({ location: { initial, current } }) {
          const pressed = controlAt(initial.input)
          const isClick = performance.now() - start < SHORTEST_DRAG
          if (isClick && pressed === controlAt(current.input)) pressed?.click()
        },
      }),
    )
  }, [isEnabled, key])
  return element
}
