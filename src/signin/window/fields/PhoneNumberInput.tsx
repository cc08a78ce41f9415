/*
 * Joins the area code list and the number field into one value. Typed text and a newly chosen code
 * both go through readPhone, which may change the code as well as the number.
 */
import { useEffect, useReducer, useRef } from 'react'
import { AreaCodeSelect } from './AreaCodeSelect'
import { type PhoneValue, readPhone } from './phone-number'
import { TextInput } from './TextInput'

interface PhoneNumberInputProps {
  name: string
  value: PhoneValue
  onChange: (value: PhoneValue) => void
  hasError: boolean
  autoFocus?: boolean
}

export function PhoneNumberInput({ value, onChange, ...input }: PhoneNumberInputProps) {
  const { code, phoneNumber } = value
  const field = useRef<HTMLInputElement>(null)
  // A count and not a flag, so that the effect runs again after each choice. At 0, on mounting, it
  // leaves the focus alone.
  const [choices, countChoice] = useReducer((count: number) => count + 1, 0)
  // After the list, which gives the focus back as it closes: the number comes next.
  useEffect(() => {
    if (choices > 0) field.current?.focus()
  }, [choices])

  return (
    <TextInput
      {...input}
      ref={field}
      type="tel"
      placeholder="请输入手机号"
      autoComplete="tel-national"
      value={phoneNumber}
      keep={(typed) => readPhone(value, typed).phoneNumber}
      onChange={(_kept, typed) => onChange(readPhone(value, typed))}
      prefix={
        <AreaCodeSelect
          value={code}
          onChange={(chosen) => {
            // The number is read again because its spacing depends on the code: "138 0000 0001"
            // under 86, but "2025550103" under 1.
            onChange(readPhone({ code: chosen, phoneNumber }, phoneNumber))
            countChoice()
          }}
        />
      }
    />
  )
}
