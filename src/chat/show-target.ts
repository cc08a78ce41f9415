import { isInViewport } from './message-elements'

const HIGHLIGHT = 'ani-sparkle'
const UNTIL_HIGHLIGHT = 200
const UNTIL_END = 2800

let timers: ReturnType<typeof setTimeout>[] = []

/** Leads the reader's eye to a message: it comes to the middle and lights up. */
export function showTarget(target: Element, isSecondTry = false) {
  for (const timer of timers) clearTimeout(timer)
  target.classList.remove(HIGHLIGHT)
  const behavior = isNear(target) ? 'smooth' : 'instant'
  target.scrollIntoView({ block: 'center', behavior })
  timers = [
    setTimeout(() => target.classList.add(HIGHLIGHT), UNTIL_HIGHLIGHT),
    setTimeout(() => {
      target.classList.remove(HIGHLIGHT)
      if (!isSecondTry && target.isConnected && !isInViewport(target)) showTarget(target, true)
    }, UNTIL_END),
  ]
}

/** Nobody follows a list that flies by. */
function isNear(target: Element): boolean {
  const { top, bottom } = target.getBoundingClientRect()
  return bottom > -window.innerHeight && top < 2 * window.innerHeight
}
