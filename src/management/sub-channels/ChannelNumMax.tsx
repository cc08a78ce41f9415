import Slider from '@mui/material/Slider'
import { useDraft } from '../useDraft'
import styles from './fields.module.css'

interface ChannelNumMaxProps {
  label: string
  /** A new one takes the place of what was chosen. */
  defaultValue?: number
  minNum?: number
  maxNum?: number
  /** Called once the slider has been let go. */
  onChange: (count: number) => void
}

/** How many people a room takes. */
export function ChannelNumMax(props: ChannelNumMaxProps) {
  const { label, defaultValue = 1, minNum = 1, maxNum = 99, onChange } = props
  const [count, setCount] = useDraft(defaultValue)
  return (
    <div className={styles.range}>
      {minNum}
      <Slider
        aria-label={label}
        value={count}
        min={minNum}
        max={maxNum}
        valueLabelDisplay="auto"
        onChange={(_event, value) => setCount(Number(value))}
        onChangeCommitted={(_event, value) => onChange(Number(value))}
      />
      {maxNum}
    </div>
  )
}
