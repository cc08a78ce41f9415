import { type ComponentProps, type MouseEvent, useState } from 'react'
import { MessageOrigin } from '../message-origin'
import type { ActionTarget } from './action-target'
import { showMoreOperationPanel } from './more-operations'
import { OperationPanel } from './OperationPanel'

/** A message's row with all that can be done there. Its content isn't drawn again for a pointer. */
export function ActionRow({
  target,
  children,
  ...row
}: ComponentProps<'div'> & { target: ActionTarget }) {
  const [isPointedAt, setPointedAt] = useState(false)
  const isInList = target.origin === MessageOrigin.MessageList

  const showMenu = (event: MouseEvent) => {
    event.preventDefault()
    event.stopPropagation()
    if (!isInList) return
    showMoreOperationPanel('menu', target, { x: event.clientX - 16, y: event.clientY, height: 0 })
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only follows the pointer
    <div
      {...row}
      onPointerEnter={() => setPointedAt(true)}
      onPointerLeave={() => setPointedAt(false)}
      onContextMenu={showMenu}
    >
      {isPointedAt && isInList && <OperationPanel target={target} />}
      {children}
    </div>
  )
}
