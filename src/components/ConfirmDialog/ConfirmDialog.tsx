import type { CSSProperties, ReactNode } from 'react'
import { Dialog, type DialogProps } from '../Dialog/Dialog'
import { mergeDefaultProps } from '../merge-default-props'
import styles from './ConfirmDialog.module.css'

export interface ConfirmDialogProps extends Omit<DialogProps, 'children'> {
  content?: ReactNode
  contentStyle?: CSSProperties
  /** Has nothing to choose: one button that says so. */
  noCancel?: boolean
}

const DEFAULTS = {
  open: true,
  title: '',
  content: '这里说点什么吧',
  cancelText: '取消',
} satisfies ConfirmDialogProps

export function ConfirmDialog(props: ConfirmDialogProps) {
  const { content, contentStyle, noCancel, ...dialog } = mergeDefaultProps(props, DEFAULTS)
  return (
    <Dialog
      {...dialog}
      okText={dialog.okText || (noCancel ? '我知道了' : '确认')}
      cancelText={noCancel ? '' : dialog.cancelText}
    >
      <div className={styles.text} style={contentStyle}>
        {content}
      </div>
    </Dialog>
  )
}
