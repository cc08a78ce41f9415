import styles from './Levels.module.css'

/**
 * Somebody speaks or streams. The bars fill what they stand in; their movement needs no script and
 * rests with the window.
 */
export const Levels = () => (
  <span className={styles.levels} aria-hidden>
    <i />
    <i />
    <i />
  </span>
)
