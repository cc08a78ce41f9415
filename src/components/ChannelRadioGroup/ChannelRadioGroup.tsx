import { useId } from 'react'
import { Radio } from '../Radio/Radio'
import styles from './ChannelRadioGroup.module.css'

interface ChannelRadioGroupProps<Value> {
  label: string
  radioList: readonly { text?: string; value: Value }[]
  value: Value
  onChange?: (value: Value) => void
  disabled?: boolean
}

/** One of a few, all of which are in view. */
export function ChannelRadioGroup<Value extends string | number>(
  props: ChannelRadioGroupProps<Value>,
) {
  const { label, radioList, value, onChange = () => {}, disabled = false } = props
  const name = useId()
  return (
    <div role="radiogroup" aria-label={label} className={styles.group}>
      {radioList.map((radio, index) => (
        <Radio
          key={radio.value}
          label={radio.text || `选项${index + 1}`}
          value={radio.value}
          name={name}
          checked={radio.value === value}
          disabled={disabled}
          onChange={onChange}
        />
      ))}
    </div>
  )
}
