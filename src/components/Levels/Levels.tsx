import styles from './Levels.module.css'

/** In ms: a pixel at a time. */
const BEAT = 150

const shown = new Set<HTMLElement>()
let beats = 0
let beating: ReturnType<typeof setInterval> | undefined

/**
 * All move at once, and by a timer: while the browser animates anything by itself, it draws the window
 * again and again, and what somebody types shows a frame later.
 */
function move(levels: HTMLElement) {
  shown.add(levels)
  beating ??= setInterval(() => {
    beats += 1
    for (const { style } of shown) style.setProperty('--beats', `${beats}`)
  }, BEAT)
  return () => {
    shown.delete(levels)
    if (shown.size > 0) return
    clearInterval(beating)
    beating = undefined
  }
}

/** Somebody speaks or streams. The bars fill what they stand in. */
export const Levels = () => (
  <span ref={move} className={styles.levels} aria-hidden>
    <i />
    <i />
    <i />
  </span>
)
