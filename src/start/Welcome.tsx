import { Spinner } from '../components/Spinner/Spinner'
import { PlainTitleBar } from '../layouts/BaseWindowLayout'
import styles from './Welcome.module.css'

/** Stands in the window until the page knows its user, which a slow passport can delay. */
export function Welcome() {
  return (
    <div className={styles.welcome}>
      <PlainTitleBar />
      <Spinner />
    </div>
  )
}
