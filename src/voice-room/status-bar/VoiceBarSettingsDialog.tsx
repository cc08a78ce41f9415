import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { Dialog } from '../../components/Dialog/Dialog'
import { DialogPages } from '../../components/DialogPages/DialogPages'
import { Icon } from '../../components/Icon/Icon'
import { notify } from '../../components/ToastHost/notify'
import { DeviceRows } from '../../settings/dialog/DeviceRows'
import { useDevices } from '../../settings/dialog/useDevices'
import { useAppDispatch } from '../../store/app-hooks'
import { soundSlice, useSoundSetting } from '../../voice/sound'
import { VOICE_EFFECT_MODE } from '../../voice/voice-settings'
import { ZVRTC } from '../../voice/zv-rtc'
import styles from './status-bar.module.css'

interface VoiceBarSettingsDialogProps {
  /** 0 for the sound's mode, 1 for the devices. */
  page: 0 | 1
  onChoosePage: (page: 0 | 1) => void
  onClose: () => void
}

const PAGES = [
  { key: 0, title: '音质设置', icon: 'sub-channel-item-3' },
  { key: 1, title: '声音设备选择', icon: 'sound' },
] as const

export function VoiceBarSettingsDialog({
  page,
  onChoosePage,
  onClose,
}: VoiceBarSettingsDialogProps) {
  return (
    <Dialog
      open
      title="更多"
      titleLeft
      width={930}
      showFooter={false}
      contentNoPadding
      onClose={onClose}
    >
      <DialogPages
        label="更多"
        entries={PAGES}
        current={page}
        onChoose={({ key }) => onChoosePage(key)}
        height={360}
      >
        <h2 className={styles.title}>{PAGES[page].title}</h2>
        {page === 0 ? <VoiceBarModePage onChanged={onClose} /> : <VoiceBarDevicePage />}
      </DialogPages>
    </Dialog>
  )
}

const MODES = [
  [VOICE_EFFECT_MODE.开黑模式, '开黑模式', '适合游戏开黑和日常聊天，可有效降低环境音的影响'],
  [
    VOICE_EFFECT_MODE.K歌模式,
    'K歌模式',
    '适合连麦K歌和音乐播放，对方可听到高音质的音乐（佩戴耳机音质更佳）',
  ],
  [VOICE_EFFECT_MODE.降噪模式, '降噪模式', '适合在声音嘈杂的环境中使用，对方可听到更清楚的人声'],
] as const

function VoiceBarModePage({ onChanged }: { onChanged: () => void }) {
  const dispatch = useAppDispatch()
  const current = useSoundSetting('effectType')
  async function choose(mode: VOICE_EFFECT_MODE, name: string) {
    if (mode === current) return
    if ((await ask({ title: '提示', content: '确认切换音质模式？' })) !== 'ok') return
    try {
      await ZVRTC.setAudioMode(mode)
    } catch {
      notify('error', '切换模式失败')
      return
    }
    dispatch(soundSlice.actions.updateEffectType(mode))
    notify('info', `已为你切换到${name}`)
    onChanged()
  }
  return MODES.map(([mode, name, note]) => (
    <button
      key={mode}
      type="button"
      className={styles.mode}
      aria-pressed={mode === current}
      onClick={() => choose(mode, name)}
    >
      <span>
        {name}
        <small>{note}</small>
      </span>
      <Icon type={mode === current ? 'radio-checked' : 'radio'} />
    </button>
  ))
}

function VoiceBarDevicePage() {
  const { isLoaded: _, ...devices } = useDevices()
  return <DeviceRows {...devices} />
}
