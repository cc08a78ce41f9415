import MenuItem from '@mui/material/MenuItem'
import { Select } from '../../../components/Select/Select'
import { AREA_CODE_LIST } from '../../area-codes'
import styles from './AreaCodeSelect.module.css'

interface AreaCodeSelectProps {
  /** Without "+". */
  value: string
  onChange: (code: string) => void
}

const findArea = (code: string) =>
  AREA_CODE_LIST.find((row) => row.code === code) ?? AREA_CODE_LIST[0]

/** Lists areas, as several share a code. */
export function AreaCodeSelect({ value, onChange }: AreaCodeSelectProps) {
  const shown = findArea(value)
  return (
    <Select
      className={styles.select}
      value={shown?.area}
      onChange={(area) => {
        const chosen = AREA_CODE_LIST.find((row) => row.area === area)
        if (chosen) onChange(chosen.code)
      }}
      renderValue={() => `+${shown?.code}`}
      // Opens where the chosen area stands in the long list.
      MenuProps={{ disableAutoFocusItem: false, slotProps: { paper: { className: styles.list } } }}
      SelectDisplayProps={{ 'aria-label': '国家或地区' }}
    >
      {AREA_CODE_LIST.map(({ area, code }) => (
        <MenuItem key={area} value={area} className={styles.row}>
          {area}
          <span className={styles.code}>+{code}</span>
        </MenuItem>
      ))}
    </Select>
  )
}
