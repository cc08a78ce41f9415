/*
 * Picks the area code of a phone number from a list of areas. The value outside is only the code,
 * while the list works with area names, so rows are looked up in both directions. Typed digits
 * move the focus to a matching row, which is chosen only when the user confirms it.
 */
import MenuItem from '@mui/material/MenuItem'
import { type KeyboardEvent, useRef } from 'react'
import { Select } from '../../../components/Select/Select'
import { AREA_CODE_LIST } from '../../area-codes'
import styles from './AreaCodeSelect.module.css'

interface AreaCodeSelectProps {
  /** Without "+". */
  value: string
  onChange: (code: string) => void
}

/**
 * The first row with the code stands for all areas that share it, and the first of the list for a
 * code that isn't there.
 */
const findArea = (code: string) =>
  AREA_CODE_LIST.find((row) => row.code === code) ?? AREA_CODE_LIST[0]

/** Digits that follow each other more slowly begin another code. */
const LONGEST_PAUSE = 1000

/** The list itself finds only names by their beginning. */
function useTypedCode() {
  const last = useRef({ digits: '', at: 0 })
  return (event: KeyboardEvent<HTMLElement>) => {
    if (!/^\d$/.test(event.key)) return
    // Runs in the capture phase, so the list's own search by name doesn't get the digit.
    event.stopPropagation()
    const { digits: before, at } = last.current
    // Typing 4 and, 600 ms later, 4 again looks for "44"; after 1000 ms or more the second 4
    // starts afresh.
    const digits = (event.timeStamp - at < LONGEST_PAUSE ? before : '') + event.key
    last.current = { digits, at: event.timeStamp }
    // A full match goes first, or typing 1 could stop at an earlier row such as 1264. Without any
    // match the query below finds nothing and the focus stays.
    const row =
      AREA_CODE_LIST.find(({ code }) => code === digits) ??
      AREA_CODE_LIST.find(({ code }) => code.startsWith(digits))
    event.currentTarget.querySelector<HTMLElement>(`[data-value="${row?.area}"]`)?.focus()
  }
}

/** Lists areas, as several share a code. */
export function AreaCodeSelect({ value, onChange }: AreaCodeSelectProps) {
  const shown = findArea(value)
  const findTyped = useTypedCode()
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
      MenuProps={{
        disableAutoFocusItem: false,
        slotProps: { paper: { className: styles.list, onKeyDownCapture: findTyped } },
      }}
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
