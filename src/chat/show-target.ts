const HIGHLIGHT = 'ani-sparkle'
const UNTIL_HIGHLIGHT = 200
const UNTIL_END = 2800

let timers: ReturnType<typeof setTimeout>[] = []

/**
 * Leads the reader's eye to a message: it comes to the middle and lights up. It comes at once, for
 * older messages that load on a longer way would take him past it.
 */
export function showTarget(target: Element): void {
  for (const timer of timers) clearTimeout(timer)
  target.classList.remove(HIGHLIGHT)
  target.scrollIntoView({ block: 'center', behavior: 'instant' })
  timers = [
    setTimeout(() => target.classList.add(HIGHLIGHT), UNTIL_HIGHLIGHT),
    setTimeout(() => target.classList.remove(HIGHLIGHT), UNTIL_END),
  ]
}
