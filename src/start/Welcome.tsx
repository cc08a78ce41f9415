import { Spinner } from '../components/Spinner/Spinner'
import styles from './Welcome.module.css'

/** Stands in the window while something in it starts. */
export function Welcome() {
  return (
    <div className={styles.welcome}>
      <Spinner />
    </div>
  )
}
