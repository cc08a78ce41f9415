import { useEffect, useState } from 'react'
import { MAIN_WINDOW_EVENT } from '#common/channels/window'
import { IconButton } from '../../components/IconButton/IconButton'
import { CloseIcon, MaximiseIcon, MinimiseIcon, RestoreIcon } from '../../components/WindowIcons'
import styles from './TitleBar.module.css'

export function WindowControls() {
  const isMaximised = useIsMaximised()
  return (
    <div className={styles.controls}>
      <IconButton label="最小化" className={styles.control} onClick={() => api.minimumWindow()}>
        <MinimiseIcon />
      </IconButton>
      <IconButton
        label={isMaximised ? '还原' : '最大化'}
        className={styles.control}
        onClick={() => api.maxmumWindow()}
      >
        {isMaximised ? <RestoreIcon /> : <MaximiseIcon />}
      </IconButton>
      <IconButton
        label="关闭"
        className={`${styles.control} ${styles.close}`}
        onClick={() => api.closeWindow()}
      >
        <CloseIcon />
      </IconButton>
    </div>
  )
}

function useIsMaximised() {
  const [isMaximised, setIsMaximised] = useState(false)
  useEffect(() => {
    const removeListeners = [
      hostChannel.on(MAIN_WINDOW_EVENT.MAXIMISED, () => setIsMaximised(true)),
      hostChannel.on(MAIN_WINDOW_EVENT.UNMAXIMISED, () => setIsMaximised(false)),
    ]
    return () => {
      for (const remove of removeListeners) remove()
    }
  }, [])
  return isMaximised
}
