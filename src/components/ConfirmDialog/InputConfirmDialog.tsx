import { type CSSProperties, useId } from 'react'
import { ChannelPasswordInput } from '../ChannelPasswordInput/ChannelPasswordInput'
import { Dialog, type DialogProps } from '../Dialog/Dialog'
import { LimitInput } from '../LimitInput/LimitInput'
import { mergeDefaultProps } from '../merge-default-props'
import styles from './ConfirmDialog.module.css'

export interface InputConfirmDialogProps extends Omit<DialogProps, 'children'> {
  /** 0 for any text, 1 for the password of a sub-channel. */
  inputType?: 0 | 1
  inputDefaultValue?: string
  inputPlaceholder?: string
  onInput?: (text: string) => void
  contentStyle?: CSSProperties
  noCancel?: boolean
}

const DEFAULTS = {
  open: true,
  title: '',
  width: 510,
  height: 246,
  inputType: 1,
  inputDefaultValue: '',
  inputPlaceholder: '请输入6位以内的数字',
  okText: '确认',
  cancelText: '取消',
} satisfies InputConfirmDialogProps

export function InputConfirmDialog(props: InputConfirmDialogProps) {
  const merged = mergeDefaultProps(props, DEFAULTS)
  const { inputType, inputDefaultValue, inputPlaceholder, onInput, contentStyle, ...rest } = merged
  const { noCancel, cancelText, ...dialog } = rest
  const form = useId()
  return (
    <Dialog {...dialog} cancelText={noCancel ? '' : cancelText} okForm={form}>
      <form
        id={form}
        className={styles.field}
        style={contentStyle}
        onSubmit={(event) => event.preventDefault()}
      >
        {inputType === 0 ? (
          <LimitInput
            value={inputDefaultValue}
            placeholder={inputPlaceholder}
            onChange={onInput}
            autoFocus
          />
        ) : (
          <ChannelPasswordInput
            defaultValue={inputDefaultValue}
            placeholder={inputPlaceholder}
            onChange={onInput}
            autoFocus
          />
        )}
      </form>
    </Dialog>
  )
}
