/*
 * Shows a dialog in which topics or publishers are chosen, depending on `type`. The picker inside
 * reports each change of the choice, which is held here and goes to `onConfirm` when OK is
 * pressed, so cancelling passes nothing on. Both kinds share one picker but search through
 * different calls, and topics alone can be paged through without a search.
 */
import { useEffect, useState } from 'react'
import { dot } from '../../analytics/dots'
import { ChildChannelServices } from '../../channels/rooms/child-channel-services'
import { Dialog } from '../../components/Dialog/Dialog'
import { useService } from '../../services/service-look-up'
import { type ContentSourceParams, PostPaseType } from './content-source'
import { ModalAddUser } from './ModalAddUser'

const CODES = { topics: '110102204006', publishers: '110102204007' }

interface ContentSourceDialogProps extends ContentSourceParams {
  onClose: () => void
}

export function ContentSourceDialog(props: ContentSourceDialogProps) {
  const { title, placeholder, type, value, maxNum, onConfirm, onClose } = props
  const childChannels = useService(ChildChannelServices)
  // Starts from the given value, so confirming without a change hands back what came in.
  const [chosen, setChosen] = useState(value)
  const isOfTopics = type === PostPaseType.TOPIC
  useEffect(() => dot.view(isOfTopics ? CODES.topics : CODES.publishers), [isOfTopics])
  return (
    <Dialog
      open
      width={370}
      title={title}
      hasFooterLine
      okText="保存"
      cancelText="取消"
      onOk={() => onConfirm(chosen)}
      onClose={onClose}
    >
      <ModalAddUser
        placeholder={placeholder}
        defaultValues={value}
        maxNum={maxNum}
        onChange={setChosen}
        onSearch={isOfTopics ? childChannels.searchTopicList : childChannels.searchAndGetCreator}
        onScroll={isOfTopics ? (page) => childChannels.getTopicList(page) : undefined}
      />
    </Dialog>
  )
}
