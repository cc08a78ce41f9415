/*
 * Joins a phone number field and an area code select into one value. It holds no state: each
 * change hands the whole pair to onChange. Choosing another code formats the present number anew,
 * so "138 0000 0001" under 86 becomes "13800000001" under 1.
 */
import { AreaCodeSelect } from './AreaCodeSelect'
import { formatPhoneNumber, type PhoneValue } from './phone-number'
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
  return (
    <TextInput
      {...input}
      type="tel"
      placeholder="请输入手机号"
      autoComplete="tel-national"
      value={phoneNumber}
      keep={(typed) => formatPhoneNumber(code, typed)}
      onChange={(typed) => onChange({ code, phoneNumber: typed })}
      prefix={
        <AreaCodeSelect
          value={code}
          onChange={(chosen) =>
            onChange({ code: chosen, phoneNumber: formatPhoneNumber(chosen, phoneNumber) })
          }
        />
      }
    />
  )
}
