import type { CSSProperties } from 'react'
import styles from './controls.module.css'

interface CustomSliderProps {
  label: string
  value: number
  max?: number
  isLevel?: boolean
  onChange: (value: number) => void
  /** The pointer or the key has been let go. */
  onChangeComplete: () => void
}

const PRIMARY = 0
const MOVING_KEY = /^(Arrow|Page|Home$|End$)/

/** Stands upright, its low end at the bottom, unless it is level. */
export const CustomSlider = ({
  label,
  value,
  max = 100,
  isLevel = false,
  onChange,
  onChangeComplete,
}: CustomSliderProps) => (
  <input
    type="range"
    aria-label={label}
    aria-orientation={isLevel ? 'horizontal' : 'vertical'}
    className={styles.slider}
    style={{ '--share': `${(100 * value) / max}%` } as CSSProperties}
    max={max}
    value={value}
    onChange={({ target }) => onChange(Number(target.value))}
    onPointerUp={({ button }) => button === PRIMARY && onChangeComplete()}
    onKeyUp={({ key }) => MOVING_KEY.test(key) && onChangeComplete()}
  />
)
