import { useEffect, useState } from 'react'
import styles from './TooltipHost.module.css'

/** Or texts would flicker on the pointer's way. */
const REST = 300
const ANCHOR = '--hinted'
/** Between the control, the text and the window's edge. */
const SPACE = 12

/**
 * Shows the `data-hint` of what the pointer rests on or the keyboard has reached, above all else. It
 * stands below, or above where the window ends there, or where `data-hint-placement` says (top, left,
 * right).
 */
export function TooltipHost() {
  const [control, setControl] = useState<HTMLElement>()
  useEffect(() => followControls(setControl), [])
  if (!control) return null
  return (
    <div
      ref={(tooltip) => open(tooltip, control)}
      popover="manual"
      aria-hidden
      className={styles.tooltip}
      data-placement={control.dataset.hintPlacement}
      style={{ positionAnchor: ANCHOR }}
    >
      {control.dataset.hint}
    </div>
  )
}

function open(tooltip: HTMLElement | null, control: HTMLElement) {
  if (!tooltip || tooltip.matches(':popover-open')) return
  tooltip.showPopover()
  const { bottom } = control.getBoundingClientRect()
  const isCramped = bottom + tooltip.offsetHeight + SPACE > innerHeight
  if (isCramped && !control.dataset.hintPlacement) tooltip.dataset.placement = 'top'
}

/** Gives back what ends it. */
function followControls(show: (control: HTMLElement | undefined) => void): () => void {
  let current: HTMLElement | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  const ended = new AbortController()
  const { signal } = ended

  function hide() {
    clearTimeout(timer)
    current?.style.removeProperty('anchor-name')
    show(undefined)
  }
  function approach(target: EventTarget | null) {
    const control = target instanceof Element ? target.closest<HTMLElement>('[data-hint]') : null
    if (control === current) return
    hide()
    current = control ?? undefined
    if (!control?.dataset.hint) return
    timer = setTimeout(
      () => {
        // It would cover the entries of a menu that has opened beside the pointer.
        if (document.querySelector('[role=menu]') && !control.closest('[role=menu]')) return
        control.style.setProperty('anchor-name', ANCHOR)
        show(control)
      },
      Number(control.dataset.hintDelay ?? REST),
    )
  }
  const leave = () => approach(null)
  let isWalking = false

  addEventListener('pointerover', ({ target }) => approach(target), { signal })
  document.documentElement.addEventListener('pointerleave', leave, { signal })
  // It stays hidden until the control is left.
  addEventListener('pointerdown', hide, { signal, capture: true })
  addEventListener(
    'keydown',
    ({ key }) => {
      // A dialog that closes gives the focus back as well.
      isWalking = /^(Tab|Arrow|Home|End)/.test(key)
      leave()
    },
    { signal, capture: true },
  )
  addEventListener(
    'focusout',
    ({ target }) => {
      if (target instanceof Node && current?.contains(target)) leave()
    },
    { signal },
  )
  addEventListener(
    'focusin',
    ({ target }) => {
      if (isWalking && target instanceof Element && target.matches(':focus-visible'))
        approach(target)
    },
    { signal },
  )
  return () => {
    ended.abort()
    hide()
  }
}
