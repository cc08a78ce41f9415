import { useState } from 'react'
import { dot } from '../../analytics/dots'
import { useFirstChannelInfoByID } from '../../channels/current-channel'
import { Dialog } from '../../components/Dialog/Dialog'
import { DialogPages } from '../../components/DialogPages/DialogPages'
import { CHANNEL_MANAGE_PAGES } from './channel-manage-pages'
import { DissolveControl } from './DissolveControl'

interface ChannelManageDialogProps {
  firstChannelId: number
  onClose: () => void
}

export function ChannelManageDialog({ firstChannelId, onClose }: ChannelManageDialogProps) {
  const { name = '' } = useFirstChannelInfoByID(firstChannelId)
  const [{ key, Page }, setPage] = useState(CHANNEL_MANAGE_PAGES[0])
  return (
    <Dialog
      open
      width={930}
      title={name}
      titleLeft
      showFooter={false}
      contentNoPadding
      onClose={onClose}
    >
      <DialogPages
        label="频道管理"
        height={600}
        entries={CHANNEL_MANAGE_PAGES}
        current={key}
        below={<DissolveControl firstChannelId={firstChannelId} />}
        onChoose={(page) => {
          setPage(page)
          dot.click('200500J0100C', { _pinid: String(firstChannelId), _b_name: page.key })
        }}
      >
        <Page firstChannelId={firstChannelId} />
      </DialogPages>
    </Dialog>
  )
}
