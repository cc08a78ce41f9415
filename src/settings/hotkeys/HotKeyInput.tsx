import { useRef, useState } from 'react'
import { Button } from '../../components/Button/Button'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { notify } from '../../components/ToastHost/notify'
import { getSetting } from '../../services/settings'
import { type CapturedEvent, readCaptured } from './captured'
import { normalizeForHuman } from './for-human'
import styles from './HotKeyInput.module.css'
import { useCapture } from './useCapture'

interface HotKeyInputProps {
  label: string
  /** Key names, modifiers first. */
  value?: string[] | null
  defaultValue?: string[] | null
  /** Without keys the hotkey is cleared. */
  onChange: (keys?: string[]) => void
  needCombo?: boolean
  disableMouseKey?: boolean
}

/** Records a hotkey as the whole system hears it, so that it works in other programs as well. */
export function HotKeyInput({
  label,
  value,
  defaultValue,
  onChange,
  needCombo = false,
  disableMouseKey = false,
}: HotKeyInputProps) {
  const [isCapturing, setCapturing] = useState(false)
  const field = useRef<HTMLDivElement>(null)
  const box = useRef<HTMLInputElement>(null)
  /** A click that was recorded ends in the field as well, and must not open it again. */
  const isOpeningClick = useRef(false)
  const beginWith = useCapture({ isCapturing, field, onEvent, onEnd: () => setCapturing(false) })
  const keys = (value === undefined ? defaultValue : value) ?? []

  function begin(isByPointer: boolean) {
    beginWith(isByPointer)
    setCapturing(true)
  }

  function finish(keys?: string[]) {
    setCapturing(false)
    onChange(keys)
    box.current?.blur()
  }

  function onEvent(event: CapturedEvent) {
    if (!box.current) return
    const rules = { needCombo, disableMouseKey }
    const captured = readCaptured(event, rules, box.current.getBoundingClientRect())
    if (!captured) return
    if ('error' in captured) {
      notify('error', captured.error)
      return
    }
    finish(captured.keys)
    if (captured.isMouse) {
      notify('error', `按键说话无法生效时，可尝试用管理员身份运行${getSetting('APP_NAME')}`)
    }
  }

  return (
    <div ref={field} className={styles.field}>
      <input
        ref={box}
        readOnly
        aria-label={label}
        className={styles.box}
        data-capturing={isCapturing}
        value={normalizeForHuman(keys.join('+'))}
        placeholder={isCapturing ? '按下您要设置的快捷键' : '尚未设置'}
        onPointerDown={() => {
          isOpeningClick.current = !isCapturing
        }}
        onPointerUp={() => {
          if (isOpeningClick.current && !isCapturing) begin(true)
        }}
      />
      {isCapturing ? (
        <>
          <IconButton label="清除" className={styles.clear} onClick={() => finish()}>
            <Icon type="close" size={14} />
          </IconButton>
          <Button onClick={() => finish(keys.length > 0 ? [...keys] : undefined)}>保存</Button>
        </>
      ) : (
        <Button typeColor={2} onClick={({ detail }) => begin(detail > 0)}>
          设置
        </Button>
      )}
    </div>
  )
}
