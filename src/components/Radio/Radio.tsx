import FormControlLabel, { type FormControlLabelProps } from '@mui/material/FormControlLabel'
import MuiRadio from '@mui/material/Radio'
import type { ReactNode } from 'react'
import { Look } from '../../look/Look'
import { Icon } from '../Icon/Icon'

interface RadioProps<Value> {
  label: ReactNode
  labelPlacement?: FormControlLabelProps['labelPlacement']
  checked: boolean
  value: Value
  onChange: (value: Value) => void
  disabled?: boolean
  /** Those of one question share it, so that the arrow keys go from one to the next. */
  name?: string
  rootClassName?: string
  className?: string
  labelClassName?: string
}

export function Radio<Value extends string | number>({
  label,
  labelPlacement = 'end',
  checked,
  value,
  onChange,
  disabled = false,
  name,
  rootClassName,
  className,
  labelClassName,
}: RadioProps<Value>) {
  return (
    <Look>
      <FormControlLabel
        className={rootClassName}
        labelPlacement={labelPlacement}
        disabled={disabled}
        label={<span className={labelClassName}>{label}</span>}
        control={
          <MuiRadio
            className={className}
            checked={checked}
            name={name}
            disableRipple
            icon={<Icon type="radio" />}
            checkedIcon={<Icon type="radio-checked" />}
            onChange={() => onChange(value)}
          />
        }
      />
    </Look>
  )
}
