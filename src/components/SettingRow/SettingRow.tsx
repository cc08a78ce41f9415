import MuiSwitch from '@mui/material/Switch'
import type { ReactNode } from 'react'
import { Look } from '../../look/Look'
import styles from './SettingRow.module.css'

interface SettingRowProps {
  name: string
  /** Stands behind the name, for what few need to know. */
  tip?: ReactNode
  description?: string
  children?: ReactNode
}

/** One setting: its name, what it does, and the control at the right. */
export function SettingRow({ name, tip, description, children }: SettingRowProps) {
  return (
    <div className={styles.row}>
      <div className={styles.name}>
        {name} {tip}
        {description && <p>{description}</p>}
      </div>
      {children}
    </div>
  )
}

interface SwitchRowProps extends Omit<SettingRowProps, 'children'> {
  isOn: boolean
  disabled?: boolean
  onToggle: () => void
}

export function SwitchRow({ isOn, disabled = false, onToggle, ...row }: SwitchRowProps) {
  return (
    <SettingRow {...row}>
      <Look>
        <MuiSwitch
          checked={isOn}
          disabled={disabled}
          onChange={onToggle}
          slotProps={{ input: { 'aria-label': row.name } }}
        />
      </Look>
    </SettingRow>
  )
}
