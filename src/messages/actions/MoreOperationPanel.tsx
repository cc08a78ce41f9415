import { PopupMenu } from '../../components/PopupMenu/PopupMenu'
import { useDialogRequest } from '../../services/dialog-bus/useDialogRequest'
import { actionDots } from './action-dots'
import { useCloseAfterLeave } from './useCloseAfterLeave'

/** The menu of a message. */
export function MoreOperationPanel() {
  const [request, close] = useDialogRequest(({ type, data }) => {
    if (type === 'SHOW_OPRATION') return data
    return type === 'CLOSE_OPRATION' ? null : undefined
  })
  const closeAfterLeave = useCloseAfterLeave(request, close)
  if (!request) return null
  const { at, target, actions } = request
  return (
    <PopupMenu
      at={at}
      label="消息操作"
      entries={actions.map(({ key, label, code, hasNoClick, run }) => ({
        key,
        label,
        onClick() {
          if (!hasNoClick) actionDots.click(target, code)
          run(target)
        },
      }))}
      onClose={() => close()}
      onPointerLeave={closeAfterLeave}
    />
  )
}
