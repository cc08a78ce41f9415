import MuiSlider from '@mui/material/Slider'
import styles from './settings.module.css'

interface LabeledSliderProps {
  label: string
  value: number
  max?: number
  onChange: (value: number) => void
}

/** With its value beside it. */
export function LabeledSlider({ label, value, max = 100, onChange }: LabeledSliderProps) {
  return (
    <div className={styles.slider}>
      <MuiSlider
        aria-label={label}
        value={value}
        max={max}
        onChange={(_event, value) => onChange(Array.isArray(value) ? (value[0] ?? 0) : value)}
      />
      <output>{Math.round(value)}</output>
    </div>
  )
}
