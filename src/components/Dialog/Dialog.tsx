import MuiDialog from '@mui/material/Dialog'
import Paper, { type PaperProps } from '@mui/material/Paper'
import {
  Children,
  type CSSProperties,
  isValidElement,
  type ReactElement,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useRef,
} from 'react'
import Draggable from 'react-draggable'
import { Look } from '../../look/Look'
import { ErrorBoundary } from '../ErrorBoundary'
import styles from './Dialog.module.css'
import { DialogBody, type DialogBodyProps } from './DialogBody'
import { DRAG_HANDLE } from './DialogHeader'
import { useFallenFocus } from './useFallenFocus'

export interface DialogProps extends DialogBodyProps {
  /** A click beside the dialog leaves it open. */
  model?: boolean
  /** Going back or forward in the page's history closes it. */
  closeByHashChange?: boolean
  keepMounted?: boolean
  styles?: CSSProperties
}

const PANEL_GAP = 20
const NARROWEST = 280

/**
 * A dialog above the page. Its children are what it shows; several `DialogBody` as children stand
 * side by side, and each comes and goes with its own `open`.
 */
export function Dialog(props: DialogProps) {
  const {
    open = false,
    onClose,
    model = true,
    closeByHashChange = true,
    keepMounted = false,
    styles: paperStyle,
    children,
    ...body
  } = props
  const { dragable = false, width = NARROWEST } = body
  useClosingByHistory(open && closeByHashChange, onClose)
  const dialog = useFallenFocus(open)

  const panels = findPanels(children)
  const shown = panels?.filter((panel) => panel.props.open)
  return (
    <Look>
      <MuiDialog
        ref={dialog}
        open={open}
        keepMounted={keepMounted}
        maxWidth={false}
        // A menu above it may have the focus.
        disableEnforceFocus
        transitionDuration={body.zoomTime ?? 300}
        onClose={(_event, reason) => {
          if (!model || reason !== 'backdropClick') onClose?.()
        }}
        PaperComponent={dragable ? DragablePaper : Paper}
        slotProps={{
          paper: {
            // Its name where its title is empty.
            'aria-label': '提示',
            className: styles.paper,
            style: { width: shown ? widthOf(shown) : width, ...paperStyle },
          },
        }}
      >
        <ErrorBoundary
          fallback={
            <DialogBody open width="100%" onClose={onClose}>
              内容显示出错，请关闭后重试
            </DialogBody>
          }
        >
          {shown ?? (
            <DialogBody {...body} open={open} width="100%" onClose={onClose}>
              {children}
            </DialogBody>
          )}
        </ErrorBoundary>
      </MuiDialog>
    </Look>
  )
}

type PanelElement = ReactElement<DialogBodyProps>

function findPanels(children: ReactNode): PanelElement[] | undefined {
  const all = Children.toArray(children)
  const panels = all.filter(
    (child): child is PanelElement => isValidElement<object>(child) && 'open' in child.props,
  )
  return panels.length > 1 && panels.length === all.length ? panels : undefined
}

function widthOf(shown: PanelElement[]): number {
  if (shown.length === 0) return NARROWEST
  const widths = shown.map((panel) => Number(panel.props.width) || NARROWEST)
  return widths.reduce((sum, width) => sum + PANEL_GAP + width)
}

function useClosingByHistory(isActive: boolean, onClose?: () => void) {
  const close = useEffectEvent(() => onClose?.())
  useEffect(() => {
    if (!isActive) return
    const listener = () => close()
    addEventListener('popstate', listener)
    return () => removeEventListener('popstate', listener)
  }, [isActive])
}

function DragablePaper(props: PaperProps) {
  const paper = useRef<HTMLDivElement>(null)
  return (
    <Draggable
      nodeRef={paper}
      handle={`#${DRAG_HANDLE}`}
      cancel="button"
      bounds="body"
      // It would write styles as markup, which the main page refuses.
      enableUserSelectHack={false}
    >
      <Paper {...props} ref={paper} />
    </Draggable>
  )
}
