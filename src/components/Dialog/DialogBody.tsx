import Fade from '@mui/material/Fade'
import { type CSSProperties, type ReactNode, useEffect, useRef } from 'react'
import { mergeDefaultProps } from '../merge-default-props'
import { Spin } from '../Spin/Spin'
import styles from './Dialog.module.css'
import { DialogHeader } from './DialogHeader'
import { EndButton } from './EndButton'
import { type OkHandler, useOk } from './useOk'

export interface DialogBodyProps {
  open?: boolean
  /** How long it takes to appear and to go, in ms. */
  zoomTime?: number
  width?: number | string
  height?: number | string
  showTitle?: boolean
  title?: ReactNode
  titleLeft?: boolean
  titleStyle?: CSSProperties
  titleClassName?: string
  dragable?: boolean
  /** Has a button in its title that closes it. */
  closeable?: boolean
  children?: ReactNode
  contentNoPadding?: boolean
  className?: string
  showFooter?: boolean
  hasFooterLine?: boolean
  reverseFooterButton?: boolean
  footerClassName?: string
  okText?: string
  okBtnDisabled?: boolean
  /** OK takes something away, and its button looks like it. */
  isDangerous?: boolean
  /** The id of a form in the content: Enter in one of its fields presses OK. */
  okForm?: string
  onOk?: OkHandler
  /** Waits for what `onOk` promises, and closes only if that is true. */
  okIsAsync?: boolean
  /** Without it there is no such button. */
  cancelText?: string
  cancelType?: 0 | 1 | 2
  onCancel?: () => void
  onClose?: () => void
}

const DEFAULTS = {
  showTitle: true,
  title: '提示',
  closeable: true,
  children: '加入频道才可以参加互动',
  className: '',
  showFooter: true,
  okText: '我知道了',
  cancelType: 0,
  footerClassName: '',
} satisfies DialogBodyProps

/** One panel of a dialog. What it holds is made when it opens and dropped once it has closed. */
export function DialogBody(props: DialogBodyProps) {
  const { open, zoomTime = 300, width, height } = props
  return (
    <Fade in={open} timeout={zoomTime} mountOnEnter unmountOnExit>
      <section className={styles.panel} style={{ width, height }}>
        <Panel {...props} />
      </section>
    </Fade>
  )
}

function Panel(bodyProps: DialogBodyProps) {
  const props = mergeDefaultProps(bodyProps, DEFAULTS)
  const { onCancel, onClose } = props
  const { isPending, ok } = useOk(props)
  const okButton = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    // A field to type into may have the focus already.
    const dialog = okButton.current?.closest('[role=dialog]')
    if (!dialog?.contains(document.activeElement)) okButton.current?.focus()
  }, [])

  const buttons = [
    props.cancelText && (
      <EndButton
        key="cancel"
        typeColor={props.cancelType}
        onClick={(event) => {
          event.stopPropagation()
          onCancel?.()
          onClose?.()
        }}
      >
        {props.cancelText}
      </EndButton>
    ),
    <EndButton
      key="ok"
      ref={okButton}
      type={props.okForm ? 'submit' : 'button'}
      form={props.okForm}
      typeColor={props.isDangerous ? 3 : 1}
      disabled={props.okBtnDisabled}
      aria-busy={isPending}
      onClick={(event) => {
        event.stopPropagation()
        return ok()
      }}
    >
      {props.okText}
    </EndButton>,
  ]

  return (
    <>
      {props.showTitle && (
        <DialogHeader
          titleLeft={props.titleLeft}
          titleStyle={props.titleStyle}
          className={props.titleClassName}
          dragable={props.dragable}
          closeable={props.closeable}
          onClose={onClose}
        >
          {props.title}
        </DialogHeader>
      )}
      <Spin show={isPending} hasBlack={false} containerClassName={styles.main}>
        <div
          className={`${styles.content} ${props.className}`}
          data-padded={!props.contentNoPadding}
        >
          {props.children}
        </div>
      </Spin>
      {props.showFooter && (
        <footer
          className={`${styles.footer} ${props.footerClassName}`}
          data-line={props.hasFooterLine}
        >
          {props.reverseFooterButton ? buttons.toReversed() : buttons}
        </footer>
      )}
    </>
  )
}
