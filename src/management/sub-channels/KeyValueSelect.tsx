import { Icon } from '../../components/Icon/Icon'
import styles from './fields.module.css'

interface KeyValueSelectProps {
  label: string
  value: string
  onClick?: () => void
  disabled?: boolean
}

/** What was chosen in a dialog of its own, which it opens. */
export const KeyValueSelect = ({ label, value, onClick, disabled }: KeyValueSelectProps) => (
  <div className={styles.chosen}>
    {label}
    <button
      type="button"
      aria-label={`${label} ${value}`}
      data-hint={value}
      disabled={disabled}
      onClick={onClick}
    >
      <span>{value}</span>
      <Icon type="arrow-right" size={16} />
    </button>
  </div>
)
