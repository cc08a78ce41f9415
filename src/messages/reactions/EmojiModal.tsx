import type { ComponentType } from 'react'
import { Dialog } from '../../components/Dialog/Dialog'
import { useDialogRequest } from '../../services/dialog-bus/useDialogRequest'
import { EmojiModalTab, type MessageDialogRequest } from './message-dialog'
import { ReactionTab } from './ReactionTab'

const TABS: Record<EmojiModalTab, ComponentType<{ request: MessageDialogRequest }>> = {
  [EmojiModalTab.CHECK_DECLARE]: ReactionTab,
}

/** What is to be known of one message beside its content. */
export function EmojiModal() {
  const [request, close] = useDialogRequest(({ type, data }) => {
    if (type === 'SHOW_DECLARE') return data
    return type === 'CLOSE_DECLARE' ? null : undefined
  })
  if (!request) return null
  const { entryType = EmojiModalTab.CHECK_DECLARE } = request
  const Tab = TABS[entryType]
  return (
    <Dialog
      open
      model={false}
      width={500}
      showTitle={false}
      showFooter={false}
      contentNoPadding
      onClose={close}
    >
      <Tab key={`${entryType} ${request.ID}`} request={request} />
    </Dialog>
  )
}
