import { useEffect, useState } from 'react'
import { Spinner } from '../components/Spinner/Spinner'
import { PlainTitleBar } from '../layouts/BaseWindowLayout'
import styles from './Welcome.module.css'

const SLOW = 500

/** Stands in the window until the page knows its user, which a slow passport can delay. */
export function Welcome() {
  const [isSlow, setSlow] = useState(false)
  useEffect(() => {
    // Most starts are over by then, and drawing it at once would only hold them up.
    const timer = setTimeout(() => setSlow(true), SLOW)
    return () => clearTimeout(timer)
  }, [])

  return (
    <div className={styles.welcome}>
      {isSlow && <PlainTitleBar />}
      <Spinner />
    </div>
  )
}
