import {
  cloneElement,
  type HTMLAttributes,
  type ReactElement,
  useId,
  useRef,
  useState,
} from 'react'
import styles from './Tooltip.module.css'

interface TooltipProps {
  title: string
  placement?: 'top' | 'bottom' | 'left' | 'right'
  /** Milliseconds that the pointer has to rest on the control. */
  delay?: number
  /** The control that the text belongs to. It has a name of its own for assistive tools. */
  children: ReactElement<HTMLAttributes<HTMLElement>>
}

/** Or texts would flicker on the pointer's way. */
const REST = 300

/** Says what a control does, above everything else on the page. */
export function Tooltip({ title, placement = 'bottom', delay = REST, children }: TooltipProps) {
  const [isShown, setShown] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const anchor = `--${useId().replace(/\W/g, '')}`

  const hide = () => {
    clearTimeout(timer.current)
    setShown(false)
  }
  const showSoon = () => {
    clearTimeout(timer.current)
    timer.current = setTimeout(() => setShown(true), delay)
  }
  return (
    <>
      {cloneElement(children, {
        style: { ...children.props.style, anchorName: anchor },
        onPointerEnter: showSoon,
        onPointerLeave: hide,
        onPointerDown: hide,
        onFocus: ({ target }) => target.matches(':focus-visible') && showSoon(),
        onBlur: hide,
      })}
      {isShown && (
        <div
          ref={open}
          popover="manual"
          aria-hidden
          className={styles.tooltip}
          data-placement={placement}
          style={{ positionAnchor: anchor }}
        >
          {title}
        </div>
      )}
    </>
  )
}

function open(tooltip: HTMLElement | null) {
  if (tooltip && !tooltip.matches(':popover-open')) tooltip.showPopover()
}
