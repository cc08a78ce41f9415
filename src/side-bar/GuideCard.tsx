import type { ReactNode } from 'react'
import { Button } from '../components/Button/Button'
import styles from './GuideCard.module.css'

interface GuideCardProps {
  label: string
  className: string | undefined
  /** What the first button leads to. */
  task: string
  onTask: () => void
  /** After either button. */
  onEnd: () => void
  children: ReactNode
}

/** Tells once of something new, with the way there. */
export function GuideCard({
  label,
  className = '',
  task,
  onTask,
  onEnd,
  children,
}: GuideCardProps) {
  return (
    <section className={`${styles.guide} ${className}`} aria-label={label}>
      <p>{children}</p>
      <Button
        onClick={() => {
          onEnd()
          onTask()
        }}
      >
        {task}
      </Button>
      <Button typeColor={0} onClick={onEnd}>
        收到
      </Button>
    </section>
  )
}
