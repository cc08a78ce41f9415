import { useEffect } from 'react'
import { Icon } from '../../components/Icon/Icon'
import { installUpdate } from '../../settings/install-update'
import { useUpdateStore } from '../../settings/update'
import styles from './TitleBar.module.css'
import { titleBarDots } from './title-bar-dots'

/** Offers the restart once a new version is ready. */
export function UpdateButton() {
  const { update_status: status, willUpdateVersion: version } = useUpdateStore()
  useEffect(() => {
    if (status) titleBarDots.Point_200500J0E_Expose_Dot({ _upgrade_pin_ver: version })
  }, [status, version])

  async function restart() {
    // It would be lost in the restart, which has to come all the same.
    await titleBarDots.Point_200500J0F_Click_Dot({ _upgrade_pin_ver: version }).catch(() => {})
    await installUpdate()
  }

  if (status !== 'ready') return null
  return (
    <button type="button" className={styles.update} onClick={restart}>
      <Icon type="up-arrow" size={16} />
      发现新版本，点击重启更新
    </button>
  )
}
