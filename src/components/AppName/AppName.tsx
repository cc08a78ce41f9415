import logo from '../../../resources/icon.svg'
import styles from './AppName.module.css'

/** The logo and the name with which the application's windows begin. */
export function AppName() {
  return (
    <span className={styles.name}>
      <img src={logo} alt="" className={styles.logo} />
      {hostChannel.environment.config.APP_NAME}
    </span>
  )
}
