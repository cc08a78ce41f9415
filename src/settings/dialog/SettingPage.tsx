import type { ReactNode } from 'react'
import styles from './settings.module.css'

export function SettingPage({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className={styles.page}>
      <h2 className={styles.title}>{title}</h2>
      {children}
    </section>
  )
}
