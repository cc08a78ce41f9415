import styles from './Levels.module.css'

/** In ms: a pixel at a time. */
const BEAT = 150

const shown = new Set<HTMLElement>()
let beats = 0
let isBeating = false

/**
 * All move at once, and by a timer: while the browser animates anything by itself, it draws the window
 * again and again, and what somebody types shows a frame later. A hidden window has no frames, and so
 * no beats.
 */
function beat() {
  isBeating = shown.size > 0
  if (!isBeating) return
  beats += 1
  for (const { style } of shown) style.setProperty('--beats', `${beats}`)
  setTimeout(requestAnimationFrame, BEAT, beat)
}

function move(levels: HTMLElement) {
  shown.add(levels)
  if (!isBeating) beat()
  return () => {
    shown.delete(levels)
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
