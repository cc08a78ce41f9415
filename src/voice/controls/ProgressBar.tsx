import { clamp, debounce } from 'es-toolkit'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { CustomSlider } from './CustomSlider'
import styles from './controls.module.css'

interface ProgressBarProps {
  label: string
  max?: number
  defaultValue?: number
  onChangeComplete: (value: number) => void
}

const WHEEL_PAUSE = 300

/** A volume, with its value above. It is told once the user has found the one that he wants. */
export function ProgressBar(props: ProgressBarProps) {
  const { label, max = 100, defaultValue = 50, onChangeComplete } = props
  const [value, setValue] = useState(defaultValue)
  useEffect(() => setValue(defaultValue), [defaultValue])
  const frame = useRef<HTMLDivElement>(null)
  const complete = useEffectEvent(() => {
    // Who has used the switch since he turned the wheel sees its silence, which is no volume to keep.
    if (value !== defaultValue) onChangeComplete(value)
  })
  const step = useEffectEvent((change: number) =>
    setValue((value) => clamp(value + change, 0, max)),
  )

  useEffect(() => {
    const completeSoon = debounce(() => complete(), WHEEL_PAUSE)
    const turn = (event: WheelEvent) => {
      event.preventDefault()
      if (event.deltaY === 0) return
      step(Math.sign(event.deltaY))
      completeSoon()
    }
    // The pointer may as well rest on the switch.
    const element = frame.current?.closest<HTMLElement>(`.${styles.control}`)
    element?.addEventListener('wheel', turn, { passive: false })
    return () => {
      element?.removeEventListener('wheel', turn)
      completeSoon.flush()
    }
  }, [])

  return (
    <div ref={frame} className={styles.volume}>
      <output>{value}%</output>
      <CustomSlider
        label={label}
        value={value}
        max={max}
        onChange={setValue}
        onChangeComplete={() => onChangeComplete(value)}
      />
    </div>
  )
}
