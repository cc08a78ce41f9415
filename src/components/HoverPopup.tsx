import type { ComponentProps, ReactNode } from 'react'
import { useLingering } from './useLingering'

interface HoverPopupProps extends ComponentProps<'div'> {
  /** Gets what closes it. */
  popup: (close: () => void) => ReactNode
  /** Milliseconds for the pointer's way from the one to the other. */
  hideAfter: number
}

/** A control with something that is there while the pointer or the keyboard is on either of them. */
export function HoverPopup({ popup, hideAfter, children, ...rest }: HoverPopupProps) {
  const { isOpen, show, hide } = useLingering(hideAfter)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only follows what happens to its control
    <div
      {...rest}
      onPointerEnter={show}
      // A slider in it holds the pointer as long as it is dragged.
      onPointerLeave={hide}
      onFocus={({ target }) => target.matches(':focus-visible') && show()}
      onBlur={({ currentTarget }) => currentTarget.matches(':hover') || hide()}
    >
      {isOpen && popup(hide)}
      {children}
    </div>
  )
}
