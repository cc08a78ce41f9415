import { CloseIcon, MaximiseIcon, MinimiseIcon, RestoreIcon } from '../../components/WindowIcons'
import { useAppDispatch } from '../../store/app-hooks'
import { titleBarSlice, useTitleBarState } from '../../window/title-bar'
import styles from './TitleBar.module.css'
import { TitleBarButton } from './TitleBarButton'

export function WindowControls() {
  const isMaximised = useTitleBarState('isMaximized')
  const dispatch = useAppDispatch()
  // There the system draws its own.
  if (api.isMac()) return null
  return (
    <div className={styles.controls}>
      <TitleBarButton label="最小化" className={styles.control} onClick={() => api.minimumWindow()}>
        <MinimiseIcon />
      </TitleBarButton>
      <TitleBarButton
        label={isMaximised ? '还原窗口' : '最大化'}
        className={styles.control}
        onClick={() => dispatch(titleBarSlice.actions.toggleMaximized())}
      >
        {isMaximised ? <RestoreIcon /> : <MaximiseIcon />}
      </TitleBarButton>
      <TitleBarButton
        label="关闭"
        className={`${styles.control} ${styles.close}`}
        onClick={() => api.closeWindow()}
      >
        <CloseIcon />
      </TitleBarButton>
    </div>
  )
}
