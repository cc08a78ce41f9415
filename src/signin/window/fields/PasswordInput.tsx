/*
 * A text field for a password with a button that shows or hides what was typed. The caller's props
 * come after the defaults, so they may replace placeholder, length and autocomplete, but not the
 * type or the button.
 */
import { useState } from 'react'
import { Icon } from '../../../components/Icon/Icon'
import { IconButton } from '../../../components/IconButton/IconButton'
import styles from './PasswordInput.module.css'
import { TextInput, type TextInputProps } from './TextInput'

export function PasswordInput(props: TextInputProps) {
  // Starts hidden, and belongs to this one field, so showing one password leaves others as they
  // are.
  const [isReadable, setIsReadable] = useState(false)
  return (
    <TextInput
      placeholder="请输入密码"
      maxLength={25}
      autoComplete="current-password"
      {...props}
      type={isReadable ? 'text' : 'password'}
      suffix={
        <IconButton
          className={styles.eye}
          label={isReadable ? '隐藏密码' : '显示密码'}
          // The field keeps the focus.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => setIsReadable(!isReadable)}
        >
          <Icon type={isReadable ? 'password-visible' : 'password-invisible'} size={18} />
        </IconButton>
      }
    />
  )
}
