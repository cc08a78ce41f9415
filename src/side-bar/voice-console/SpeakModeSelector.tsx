import { useRef, useState } from 'react'
import { PopupMenu } from '../../components/PopupMenu/PopupMenu'
import { normalizeForHuman } from '../../settings/hotkeys/for-human'
import { useAppDispatch } from '../../store/app-hooks'
import { soundSlice, useSoundSetting } from '../../voice/sound'
import { voiceChannelControlPanelSlice } from '../../voice/voice-connection'
import { voiceDots } from '../../voice/voice-dots'
import { HOT_KEY_TYPE, INPUT_TYPE } from '../../voice/voice-settings'
import styles from './voice-console.module.css'

/** How the user speaks, and where he can try his microphone. */
export function SpeakModeSelector() {
  const dispatch = useAppDispatch()
  const { hotKeys, type } = useSoundSetting()
  const button = useRef<HTMLButtonElement>(null)
  const [place, setPlace] = useState<{ x: number; y: number; height: number }>()
  const key = normalizeForHuman(hotKeys[HOT_KEY_TYPE.设置说话快捷键]?.join('+') ?? '')
  const byKey = key && `按住${key}说话`
  const isFree = type === INPUT_TYPE.自由发言

  function toggle() {
    const { left: x, top: y, height } = button.current?.getBoundingClientRect() ?? new DOMRect()
    setPlace(place ? undefined : { x, y, height })
  }
  const choose = (mode: INPUT_TYPE) => () => {
    dispatch(soundSlice.actions.updateInputType(mode))
    if (mode === INPUT_TYPE.自由发言) voiceDots.Point_200500J0400A_Click_dot()
  }
  return (
    <>
      <button
        ref={button}
        type="button"
        className={styles.mode}
        data-hint="语音输入模式"
        aria-haspopup="menu"
        aria-expanded={place !== undefined}
        onClick={toggle}
      >
        {isFree ? '自由发言' : byKey || '尚未设置快捷键'}
      </button>
      {place && (
        <PopupMenu
          at={place}
          button={button}
          label="语音输入模式"
          onClose={() => setPlace(undefined)}
          entries={[
            {
              key: 'test',
              label: '试麦',
              icon: 'mic',
              endsGroup: true,
              onClick: () => dispatch(voiceChannelControlPanelSlice.actions.openTestMicDialog()),
            },
            {
              key: 'free',
              label: '自由发言',
              choice: 'one',
              isChecked: isFree,
              onClick: choose(INPUT_TYPE.自由发言),
            },
            {
              key: 'by-key',
              label: byKey || '按键说话',
              choice: 'one',
              isChecked: !isFree,
              onClick: choose(INPUT_TYPE.按键说话),
            },
          ]}
        />
      )}
    </>
  )
}
