import { useEffect, useState } from 'react'
import { Dialog } from '../../components/Dialog/Dialog'
import { useAppDispatch } from '../../store/app-hooks'
import { startAppListening } from '../../store/app-store'
import { titleBarSlice, useTitleBarState } from '../../window/title-bar'
import { defaultItem, SETTING_MENU_ITEMS } from './menu-items'
import { SettingLeftMenu } from './SettingLeftMenu'
import { settingMicTester } from './setting-mic-tester'
import styles from './settings.module.css'

const { toggleSetting } = titleBarSlice.actions

/** The application's settings. Whoever opens them may choose the page. */
export function ModalSetting() {
  const isOpen = useTitleBarState('isSetting')
  const [item, setItem] = useState(defaultItem)
  const dispatch = useAppDispatch()
  const hide = () => dispatch(toggleSetting({ isSetting: false }))

  useEffect(
    () =>
      startAppListening({
        actionCreator: toggleSetting,
        effect({ payload }, { getState }) {
          // While it closes it goes on showing what it showed.
          if (!getState().common.titleBar.isSetting) return
          const key = Number(payload?.settingContentKey)
          setItem(SETTING_MENU_ITEMS.find((item) => item.key === key) ?? defaultItem)
        },
      }),
    [],
  )

  useEffect(() => {
    if (!isOpen) settingMicTester.stopTest()
  }, [isOpen])

  return (
    <Dialog
      open={isOpen}
      width={668}
      title="设置"
      titleLeft
      showFooter={false}
      contentNoPadding
      onClose={hide}
    >
      <div className={styles.dialog}>
        <SettingLeftMenu active={item} onSelectMenuItem={setItem} hide={hide} />
        <div key={item.key} className={styles.content}>
          {item.Page && <item.Page />}
        </div>
      </div>
    </Dialog>
  )
}
