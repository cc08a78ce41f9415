import { isInViewport } from './message-elements'

const HIGHLIGHT = 'ani-sparkle'
const UNTIL_HIGHLIGHT = 200
const UNTIL_END = 2800

let timers: ReturnType<typeof setTimeout>[] = []

/** Leads the reader's eye to a message: it comes to the middle and lights up. */
export function showTarget(target: Element, isNear: boolean, isSecondTry = false) {
  for (const timer of timers) clearTimeout(timer)
  target.classList.remove(HIGHLIGHT)
  target.scrollIntoView({ block: 'center', behavior: isNear ? 'smooth' : 'instant' })
  timers = [
    setTimeout(() => target.classList.add(HIGHLIGHT), UNTIL_HIGHLIGHT),
    setTimeout(() => {
      target.classList.remove(HIGHLIGHT)
      if (!isSecondTry && target.isConnected && !isInViewport(target))
        showTarget(target, false, true)
    }, UNTIL_END),
  ]
}
