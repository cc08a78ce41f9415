import MuiCheckbox, { type CheckboxProps as MuiCheckboxProps } from '@mui/material/Checkbox'
import FormControlLabel, { type FormControlLabelProps } from '@mui/material/FormControlLabel'
import type { ReactNode } from 'react'
import { Look } from '../../look/Look'
import { Icon } from '../Icon/Icon'

interface CheckboxProps extends Omit<MuiCheckboxProps, 'icon' | 'checkedIcon'> {
  label?: ReactNode
  labelPlacement?: FormControlLabelProps['labelPlacement']
  labelClassName?: string
  rootClassName?: string
}

export function Checkbox({
  label,
  labelPlacement = 'end',
  labelClassName,
  rootClassName,
  disabled = false,
  ...box
}: CheckboxProps) {
  return (
    <Look>
      <FormControlLabel
        className={rootClassName}
        disabled={disabled}
        labelPlacement={labelPlacement}
        label={<span className={labelClassName}>{label}</span>}
        control={
          <MuiCheckbox
            icon={<Icon type={disabled ? 'checkbox-disabled0' : 'checkbox'} />}
            checkedIcon={<Icon type={disabled ? 'checkbox-disabled' : 'checkbox-checked'} />}
            {...box}
          />
        }
      />
    </Look>
  )
}
