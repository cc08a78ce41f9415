import FormControlLabel, { type FormControlLabelProps } from '@mui/material/FormControlLabel'
import MuiSelect, { type BaseSelectProps } from '@mui/material/Select'
import { type ReactNode, useId, useRef } from 'react'
import { Look } from '../../look/Look'
import { Icon } from '../Icon/Icon'
import styles from './Select.module.css'

interface SelectProps<Value>
  extends Omit<BaseSelectProps<Value | ''>, 'onChange' | 'label' | 'variant'> {
  value?: Value | ''
  onChange?: (value: Value) => void
  children: ReactNode
  label?: ReactNode
  labelPlacement?: FormControlLabelProps['labelPlacement']
  rootClassName?: string
  /** Shows the children as text: there is nothing to choose. */
  showOnly?: boolean
}

/** Its options are `MenuItem`s of @mui/material. */
export function Select<Value extends string | number>({
  onChange,
  children,
  label,
  labelPlacement = 'start',
  rootClassName,
  showOnly = false,
  MenuProps,
  ...select
}: SelectProps<Value>) {
  const labelId = useId()
  const field = useRef<HTMLDivElement>(null)
  const control = showOnly ? (
    <span className={styles.text}>{children}</span>
  ) : (
    <MuiSelect<Value | ''>
      ref={field}
      variant="outlined"
      displayEmpty
      labelId={label ? labelId : undefined}
      value=""
      {...select}
      onChange={(event) => onChange?.(event.target.value as Value)}
      IconComponent={Arrow}
      MenuProps={{
        anchorOrigin: { vertical: 'bottom', horizontal: 'left' },
        transformOrigin: { vertical: -4, horizontal: 0 },
        disableAutoFocusItem: true,
        // A press that isn't quick would choose what has opened over the field.
        onMouseUpCapture(event) {
          const covered = document.elementsFromPoint(event.clientX, event.clientY)
          if (covered.some((element) => element === field.current)) event.stopPropagation()
        },
        ...MenuProps,
      }}
    >
      {children}
    </MuiSelect>
  )
  return (
    <Look>
      {label ? (
        <FormControlLabel
          className={rootClassName}
          labelPlacement={labelPlacement}
          label={<span id={labelId}>{label}</span>}
          control={control}
        />
      ) : (
        control
      )}
    </Look>
  )
}

const Arrow = ({ className }: { className: string }) => (
  <Icon type="arrow-down" size={16} className={className} />
)
