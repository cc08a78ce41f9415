import { useFieldText } from '../../components/useFieldText'
import styles from './greeting.module.css'

interface ReceptionTextInputProps {
  placeholder: string
  /** Names the field for assistive tools. */
  label: string
  maxLimit: number
  /** Replaces the text whenever it changes. */
  defaultValue: string
  disabled: boolean
  onChange: (text: string) => void
}

/** Several lines of text, with their length below. */
export function ReceptionTextInput(props: ReceptionTextInputProps) {
  const { placeholder, label, maxLimit, defaultValue, disabled, onChange } = props
  const field = useFieldText({
    value: defaultValue,
    // Half an emoji can't be saved.
    keep: (typed) =>
      typed.length > maxLimit ? typed.slice(0, maxLimit).replace(/[\uD800-\uDBFF]$/, '') : typed,
    onChange,
  })
  const { length } = field.value
  return (
    <div className={styles.text}>
      <textarea {...field} aria-label={label} placeholder={placeholder} disabled={disabled} />
      <span data-full={length >= maxLimit}>
        {length}/{maxLimit}
      </span>
    </div>
  )
}
