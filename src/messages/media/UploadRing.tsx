import { useAppSelector } from '../../store/app-hooks'
import styles from './UploadRing.module.css'

/** In percent; 100 where nothing is on its way. */
const useUploadProgress = (id: string): number =>
  useAppSelector(({ editorStore }) => {
    const progress = editorStore.uploadMessageProgress[id]
    return progress === undefined ? 100 : Number(progress) || 0
  })

/** Lies over what is being sent, and tells how much of it has left. */
export function UploadRing({ id }: { id: string }) {
  const progress = useUploadProgress(id)
  if (progress <= 0 || progress >= 100) return null
  return (
    <div className={styles.cover}>
      <div
        className={styles.ring}
        role="progressbar"
        aria-label="上传中"
        aria-valuenow={Math.round(progress)}
        style={{ '--done': `${progress}%` } as React.CSSProperties}
      >
        <span>{Math.round(progress)}%</span>
      </div>
    </div>
  )
}
