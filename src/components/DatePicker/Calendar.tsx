import type { Dayjs } from 'dayjs'
import dayjs from 'dayjs'
import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import styles from './Calendar.module.css'
import type { DatePickerProps } from './DatePicker'
import { TIME_UNITS, timeIn, UNITS, withUnit } from './date-text'
import { buildMonthGrid, MONTHS, markOf, weekdaysFrom } from './month-grid'

interface CalendarProps extends Omit<DatePickerProps, 'value' | 'onChange'> {
  value: Date
  /** Somewhere in the month that is shown. */
  view: Date
  onView: (date: Date) => void
  onPick: (date: Date) => void
  /** The field's text, whose time of day is changed below the calendar and goes with each day. */
  time?: { text: string; format: string; onChange: (text: string) => void } | undefined
}

/** How many years before and behind the shown one can be chosen. */
const YEARS_AROUND = 10

export function Calendar(props: CalendarProps) {
  const { view, onView, position = 'top' } = props
  const [list, setList] = useState<'months' | 'years'>()
  const popup = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => popup.current?.showPopover(), [])

  const shown = dayjs(view)
  const toggle = (name: typeof list) => setList(list === name ? undefined : name)
  const go = (date: Dayjs) => {
    setList(undefined)
    onView(date.toDate())
  }
  const year = shown.year()
  return (
    // The focus stays in the picker wherever it is pressed.
    <div
      ref={popup}
      popover="manual"
      tabIndex={-1}
      data-side={position}
      className={styles.calendar}
    >
      <header className={styles.header}>
        <IconButton label="上个月" onClick={() => go(shown.subtract(1, 'month'))}>
          <Icon type="lt" size={16} />
        </IconButton>
        <button
          type="button"
          className={styles.unit}
          aria-expanded={list === 'months'}
          onClick={() => toggle('months')}
        >
          {MONTHS[shown.month()]}
        </button>
        <button
          type="button"
          className={styles.unit}
          aria-expanded={list === 'years'}
          onClick={() => toggle('years')}
        >
          {String(year).padStart(4, '0')}
        </button>
        <IconButton label="下个月" onClick={() => go(shown.add(1, 'month'))}>
          <Icon type="gt" size={16} />
        </IconButton>
      </header>
      <div className={styles.main}>
        <Days {...props} />
        {list === 'months' && (
          <Choices
            texts={MONTHS}
            chosen={shown.month()}
            onChoose={(month) => go(shown.startOf('month').month(month))}
          />
        )}
        {list === 'years' && (
          <Choices
            texts={Array.from({ length: 2 * YEARS_AROUND + 1 }, (_, index) =>
              String(year - YEARS_AROUND + index),
            )}
            chosen={YEARS_AROUND}
            onChoose={(index) => go(shown.year(year - YEARS_AROUND + index))}
          />
        )}
      </div>
      {props.time && <TimeFields {...props.time} />}
    </div>
  )
}

const ARROWS: Record<string, number> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -7,
  ArrowDown: 7,
}

/** Leads from day to day, over those that can't be picked. */
function walkDays(event: KeyboardEvent<HTMLElement>) {
  const step = ARROWS[event.key]
  if (!step) return
  event.preventDefault()
  const days = [...event.currentTarget.querySelectorAll('button')]
  let index = days.indexOf(event.target as HTMLButtonElement)
  do index += step
  while (days[index]?.matches(':disabled'))
  days[index]?.focus()
}

function Days(props: CalendarProps) {
  const { view, weekOffset = 0, withOffsetDate = false, disabledOffsetDate = false, time } = props
  const isRange = props.selectsStart || props.selectsEnd
  const [hovered, setHovered] = useState<Dayjs>()

  function pick(day: Dayjs) {
    const [hours = 0, minutes = 0, seconds = 0] = time ? timeIn(time.text, time.format) : []
    props.onPick(day.hour(hours).minute(minutes).second(seconds).toDate())
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its buttons have the roles
    <div className={styles.days} onKeyDown={walkDays} onPointerLeave={() => setHovered(undefined)}>
      {weekdaysFrom(weekOffset).map((weekday) => (
        <span key={weekday} className={styles.weekday}>
          {weekday}
        </span>
      ))}
      {buildMonthGrid(view, weekOffset).map(({ day, isOffset }) => (
        <button
          key={day.valueOf()}
          type="button"
          className={styles.day}
          aria-label={day.format('YYYY年M月D日')}
          aria-current={day.isSame(dayjs(), 'day') ? 'date' : undefined}
          data-mark={markOf(day, { ...props, hovered })}
          data-offset={isOffset}
          data-hidden={isOffset && !withOffsetDate}
          disabled={
            (isOffset && disabledOffsetDate) || props.checkEnableDate?.(day.toDate()) === false
          }
          onPointerEnter={() => isRange && setHovered(day)}
          onClick={() => pick(day)}
        >
          {day.date()}
        </button>
      ))}
    </div>
  )
}

interface ChoicesProps {
  texts: readonly string[]
  chosen: number
  onChoose: (index: number) => void
}

const CHOICE_HEIGHT = 34

const Choices = ({ texts, chosen, onChoose }: ChoicesProps) => (
  <div
    ref={(list) => list?.scrollTo({ top: (chosen - 3) * CHOICE_HEIGHT })}
    className={styles.choices}
  >
    {texts.map((text, index) => (
      <button
        key={text}
        type="button"
        className={styles.choice}
        aria-pressed={index === chosen}
        style={{ height: CHOICE_HEIGHT }}
        onClick={() => onChoose(index)}
      >
        {text}
      </button>
    ))}
  </div>
)

function TimeFields({ text, format, onChange }: NonNullable<CalendarProps['time']>): ReactNode {
  const time = timeIn(text, format)
  return (
    <footer className={styles.time}>
      {TIME_UNITS.map(({ unit, label }, index) => (
        <label key={unit}>
          <input
            inputMode="numeric"
            value={String(time[index]).padStart(2, '0')}
            onFocus={({ target }) => target.select()}
            onChange={({ target }) => {
              // The next digit pushes the first one out.
              const value = Number(target.value.slice(-2) || Number.NaN)
              if (value <= UNITS[unit]) onChange(withUnit(text, format, unit, value))
            }}
          />
          {label}
        </label>
      ))}
    </footer>
  )
}
