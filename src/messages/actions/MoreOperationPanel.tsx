import { useState } from 'react'
import { PopupMenu } from '../../components/PopupMenu/PopupMenu'
import { useInteractEvents } from '../../services/dialog-bus/useInteractEvents'
import { actionDots } from './action-dots'
import type { MenuRequest } from './more-operations'
import { useCloseAfterLeave } from './useCloseAfterLeave'

/** The menu of a message. */
export function MoreOperationPanel() {
  const [request, setRequest] = useState<MenuRequest>()
  const closeAfterLeave = useCloseAfterLeave(request, () => setRequest(undefined))
  useInteractEvents(({ type, data }) => {
    if (type === 'SHOW_OPRATION') setRequest(data)
    if (type === 'CLOSE_OPRATION' || type === 'DESTORY_ALL') setRequest(undefined)
  })
  if (!request) return null
  const { at, target, actions } = request
  return (
    <PopupMenu
      at={at}
      label="消息操作"
      entries={actions.map(({ key, label, code, run }) => ({
        key,
        label,
        onClick() {
          actionDots.click(target, code)
          run(target)
        },
      }))}
      onClose={() => setRequest(undefined)}
      onPointerLeave={closeAfterLeave}
    />
  )
}
