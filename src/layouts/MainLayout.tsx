import { useEffect } from 'react'
import styles from './MainLayout.module.css'
import { TitleBar } from './TitleBar/TitleBar'

export function MainLayout() {
  useEffect(() => api.renderReady(), [])

  return (
    <div className={styles.window}>
      <TitleBar />
      <nav className={styles.rail} aria-label="频道" />
      <aside className={styles.list} aria-label="子频道" />
      <main className={styles.content} />
    </div>
  )
}
