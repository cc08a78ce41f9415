import { useEffect, useState } from 'react'
import { useService } from '../../services/service-look-up'
import { LoginService } from '../../signin/login-service'
import { SETTING_MENU_ITEMS, type SettingMenuItem } from './menu-items'
import styles from './settings.module.css'

interface SettingLeftMenuProps {
  active: SettingMenuItem
  onSelectMenuItem: (item: SettingMenuItem) => void
  hide: () => void
}

export function SettingLeftMenu({ active, onSelectMenuItem, hide }: SettingLeftMenuProps) {
  const loginService = useService(LoginService)
  const [isSignedIn, setSignedIn] = useState(false)
  useEffect(() => {
    loginService.check().then(setSignedIn)
  }, [loginService])

  return (
    <nav className={styles.menu} aria-label="设置">
      {SETTING_MENU_ITEMS.filter(({ needLogin }) => isSignedIn || !needLogin).map((item) => (
        <button
          key={item.key}
          type="button"
          className={styles.menuItem}
          aria-current={item === active && 'page'}
          onClick={() => {
            item.onClick?.(hide)
            onSelectMenuItem(item)
          }}
        >
          {item.title}
        </button>
      ))}
    </nav>
  )
}
