import styles from './TitleBar.module.css'
import { WindowControls } from './WindowControls'

export function TitleBar() {
  const { platform, config } = hostChannel.environment
  return (
    <header className={styles.bar} data-platform={platform}>
      <span className={styles.name}>{config.APP_NAME}</span>
      {platform !== 'mac' && <WindowControls />}
    </header>
  )
}
