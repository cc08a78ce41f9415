import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import { DatePicker, type DatePickerProps } from '../../src/components/DatePicker/DatePicker'
import { Dialog } from '../../src/components/Dialog/Dialog'

/** What the fields reported, in local time. */
export const reported: string[] = []

function Field({ value: first, ...props }: DatePickerProps) {
  const [value, setValue] = useState(first)
  const change = (date: Date) => {
    reported.push(date.toLocaleString('sv'))
    setValue(date)
  }
  return <DatePicker {...props} value={value} onChange={change} />
}

function Fields() {
  const [isOpen, setIsOpen] = useState(true)
  const isEarly = (day: Date) => day.getTime() < new Date(2024, 0, 20).getTime()
  return (
    <Dialog open={isOpen} width={400} title="日期" onClose={() => setIsOpen(false)}>
      <Field label="开奖时间" value={new Date(2024, 0, 31, 13, 5, 9)} />
      <Field
        label="生效期"
        value={new Date(2024, 0, 10)}
        withTime={false}
        dateFormat="YYYY年MM月DD日"
        dateValidator={isEarly}
        checkEnableDate={isEarly}
        withOffsetDate
      />
    </Dialog>
  )
}

export function showFields() {
  const element = document.createElement('div')
  document.body.append(element)
  createRoot(element).render(<Fields />)
}
