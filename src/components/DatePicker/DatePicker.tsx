import OutlinedInput from '@mui/material/OutlinedInput'
import {
  type KeyboardEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { Look } from '../../look/Look'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import { Calendar } from './Calendar'
import styles from './DatePicker.module.css'
import { blankOf, readDate, textOf } from './date-text'
import { MaskedField } from './MaskedField'

type DateLike = Date | number | string

export interface DatePickerProps {
  /** Now, where there is none. */
  value?: DateLike | undefined
  onChange?: (date: Date) => void
  /**
   * Told while the field is marked, with the date that it shows if it is one: the value is another
   * one, and nobody would want that saved.
   */
  onRefusal?: (isRefused: boolean, date?: Date) => void
  /** With the time of day. */
  withTime?: boolean
  dateFormat?: string
  dateFormatWithTime?: string
  /** Decides about each date that is typed or picked, and about the first value. */
  dateValidator?: (date: Date) => boolean
  /** Marks the field, whatever it shows. */
  isMarked?: boolean
  /** Days for which it gives false can't be picked. */
  checkEnableDate?: (day: Date) => boolean | undefined
  /** Moves the calendar's first column away from Monday. */
  weekOffset?: number
  height?: number | string
  /** Where the calendar opens if there is room. */
  position?: 'top' | 'bottom'
  /** Shows the days of the months around it that fill the first and the last week. */
  withOffsetDate?: boolean
  disabledOffsetDate?: boolean
  /** Which end of a range it sets, whose ends are `startDate` and `endDate`. */
  selectsStart?: boolean
  selectsEnd?: boolean
  startDate?: DateLike
  endDate?: DateLike
  /** Whether picking a day closes the calendar. */
  onPickClose?: boolean
  focus?: boolean
  label?: string
}

/** A date that is typed or picked in a calendar. What isn't accepted stays in the field, marked. */
export function DatePicker(props: DatePickerProps) {
  const { onChange, withTime = true, dateValidator = () => true, onPickClose = true } = props
  const { dateFormat = 'YYYY-MM-DD', dateFormatWithTime = 'YYYY-MM-DD HH:mm:ss' } = props
  const format = withTime ? dateFormatWithTime : dateFormat
  const [now] = useState(Date.now)
  const value = timeOf(props) ?? now

  const [text, setText] = useState(() => {
    const isAccepted = !Number.isNaN(value) && dateValidator(new Date(value))
    return isAccepted ? textOf(new Date(value), format) : blankOf(format)
  })
  const [refused, setRefused] = useState(() => (text === blankOf(format) ? text : undefined))
  const [view, setView] = useState(() => new Date(value || now))
  const [isOpen, setIsOpen] = useState(false)
  const [lastValue, setLastValue] = useState(value)
  const container = useRef<HTMLFieldSetElement>(null)
  const input = useRef<HTMLInputElement>(null)

  const isRefused = text === refused
  const tellRefusal = useEffectEvent((...refusal: [isRefused: boolean, date?: Date]) =>
    props.onRefusal?.(...refusal),
  )
  // The click that leaves the field may be one that saves.
  useLayoutEffect(() => {
    if (!isRefused) return
    tellRefusal(true, readDate(text, format))
    return () => tellRefusal(false)
  }, [isRefused, text, format])

  function show(date: Date) {
    setText(textOf(date, format))
    setView(date)
  }
  if (!Object.is(value, lastValue)) {
    setLastValue(value)
    setRefused(undefined)
    show(new Date(value))
  }

  function take(date: Date) {
    show(date)
    if (dateValidator(date)) {
      setRefused(undefined)
      onChange?.(date)
    } else setRefused(textOf(date, format))
  }
  function takeText() {
    if (text === refused || text === textOf(new Date(value), format)) return
    const date = readDate(text, format)
    if (date) take(date)
    else setRefused(text)
  }
  const leave = () => {
    setIsOpen(false)
    takeText()
  }

  function answerKey(event: KeyboardEvent) {
    if (event.key === 'Enter' && event.target === input.current) leave()
    else if (event.key === 'Escape' && (isOpen || text !== textOf(new Date(value), format))) {
      // The dialog around it stays.
      event.stopPropagation()
      if (isOpen) input.current?.focus()
      setIsOpen(false)
      setRefused(undefined)
      show(new Date(value))
    }
  }

  useEffect(() => {
    if (!isOpen) return
    const leaveBeside = (event: Event) => {
      const target = event.target instanceof Node ? event.target : null
      if (container.current?.contains(target)) return
      // Beside the dialog around it as well, this press closes the calendar and no more.
      const dialog = container.current?.closest('[role="dialog"]')
      if (dialog?.contains(target) === false) event.preventDefault()
      // Not every press moves the focus.
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    }
    addEventListener('pointerdown', leaveBeside, true)
    return () => removeEventListener('pointerdown', leaveBeside, true)
  }, [isOpen])

  const toggle = () => setIsOpen(!isOpen)
  return (
    <Look>
      <fieldset
        ref={container}
        className={styles.picker}
        aria-label={props.label ?? '日期'}
        onKeyDown={answerKey}
        onBlur={({ currentTarget, relatedTarget }) => {
          if (!currentTarget.contains(relatedTarget)) leave()
        }}
      >
        <OutlinedInput
          fullWidth
          autoFocus={props.focus ?? false}
          error={isRefused || props.isMarked === true}
          style={{ height: props.height ?? 32 }}
          value={text}
          inputRef={input}
          inputComponent={MaskedField}
          inputProps={{
            'aria-label': props.label ?? '日期',
            format,
            onText: (typed: string) => {
              setText(typed)
              const date = readDate(typed, format)
              if (date) setView(date)
            },
            onClick: toggle,
          }}
          endAdornment={
            <IconButton label="日历" aria-expanded={isOpen} onClick={toggle}>
              <Icon type="calendar_icon" size={16} />
            </IconButton>
          }
        />
        {isOpen && (
          <Calendar
            {...props}
            value={new Date(value)}
            view={view}
            onView={setView}
            time={withTime ? { text, format, onChange: setText } : undefined}
            onPick={(day) => {
              take(day)
              if (!onPickClose) return
              input.current?.focus()
              setIsOpen(false)
            }}
          />
        )}
      </fieldset>
    </Look>
  )
}

/** The end of a range never lies before its start. */
function timeOf({ value, selectsEnd, startDate }: DatePickerProps): number | undefined {
  const [time, start] = [value, startDate].map((date) => date && new Date(date).getTime())
  const isBeforeStart = selectsEnd && typeof start === 'number' && start > Number(time)
  return (isBeforeStart ? start : time) as number | undefined
}
