import { Dialog } from '../../components/Dialog/Dialog'
import { DialogPages } from '../../components/DialogPages/DialogPages'
import type { RoomProps } from './greeting-requests'
import { VoiceModel } from './VoiceModel'

interface VoideChannelManageProps extends RoomProps {
  showSetting: (isShown: false) => void
}

const PAGES = [{ key: 0, title: '接待语设置', icon: 'chat' }] as const

/** The settings of a voice room. */
export function VoideChannelManage({ showSetting, ...room }: VoideChannelManageProps) {
  return (
    <Dialog
      open
      title="语音频道设置"
      titleLeft
      width={930}
      showFooter={false}
      contentNoPadding
      onClose={() => showSetting(false)}
    >
      <DialogPages
        label="语音频道设置"
        entries={PAGES}
        current={0}
        onChoose={() => {}}
        height={480}
      >
        <VoiceModel {...room} />
      </DialogPages>
    </Dialog>
  )
}
