import { useEffect, useState } from 'react'
import { Dialog } from '../../components/Dialog/Dialog'
import { DialogPages } from '../../components/DialogPages/DialogPages'
import { useInteractEvents } from '../../services/dialog-bus/useInteractEvents'
import { useService } from '../../services/service-look-up'
import { LoginService } from '../../signin/login-service'
import { useAppDispatch } from '../../store/app-hooks'
import { startAppListening } from '../../store/app-store'
import { titleBarSlice, useTitleBarState } from '../../window/title-bar'
import { defaultItem, SETTING_MENU_ITEMS, type SettingMenuItem } from './menu-items'
import { settingMicTester } from './setting-mic-tester'

const { toggleSetting } = titleBarSlice.actions

/** The application's settings. Whoever opens them may choose the page. */
export function ModalSetting() {
  const isOpen = useTitleBarState('isSetting')
  const [item, setItem] = useState(defaultItem)
  const dispatch = useAppDispatch()
  const hide = () => dispatch(toggleSetting({ isSetting: false }))
  useInteractEvents(({ type }) => type === 'UNCOVER_ROOM' && hide())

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
      <Pages item={item} onChoose={setItem} hide={hide} />
    </Dialog>
  )
}

interface PagesProps {
  item: SettingMenuItem
  onChoose: (item: SettingMenuItem) => void
  hide: () => void
}

function Pages({ item, onChoose, hide }: PagesProps) {
  const loginService = useService(LoginService)
  const [isSignedIn, setSignedIn] = useState(false)
  useEffect(() => {
    loginService.check().then(setSignedIn)
  }, [loginService])
  return (
    <DialogPages
      label="设置"
      height={480}
      entries={SETTING_MENU_ITEMS.filter(({ needLogin }) => isSignedIn || !needLogin)}
      current={item.key}
      onChoose={(chosen) => {
        chosen.onClick?.(hide)
        onChoose(chosen)
      }}
    >
      {item.Page && <item.Page />}
    </DialogPages>
  )
}
