import { type ComponentType, useState } from 'react'
import { Dialog } from '../../components/Dialog/Dialog'
import { useInteractEvents } from '../../services/dialog-bus/useInteractEvents'
import { EmojiModalTab, type MessageDialogRequest } from './message-dialog'
import { ReactionTab } from './ReactionTab'

const TABS: Record<EmojiModalTab, ComponentType<{ request: MessageDialogRequest }>> = {
  [EmojiModalTab.CHECK_DECLARE]: ReactionTab,
}

/** What is to be known of one message beside its content. */
export function EmojiModal() {
  const [request, setRequest] = useState<MessageDialogRequest>()
  const close = () => setRequest(undefined)
  useInteractEvents(({ type, data }) => {
    if (type === 'SHOW_DECLARE') setRequest(data)
    if (type === 'CLOSE_DECLARE' || type === 'DESTORY_ALL') close()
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
