import { AppName } from '../../components/AppName/AppName'
import { Icon } from '../../components/Icon/Icon'
import { useService } from '../../services/service-look-up'
import { LoginService } from '../../signin/login-service'
import { useLoginStore } from '../../signin/my-user-info'
import { useAppDispatch } from '../../store/app-hooks'
import { formatUnreadCount } from '../../text/counts'
import { titleBarSlice, useTitleBarState } from '../../window/title-bar'
import { PrivateLetters } from '../PrivateLetters/PrivateLetters'
import styles from './TitleBar.module.css'
import { TitleBarButton } from './TitleBarButton'
import { titleBarDots } from './title-bar-dots'
import { UpdateButton } from './UpdateButton'
import { WindowControls } from './WindowControls'

const { toggleMsgIframe, toggleSetting, toggleTop } = titleBarSlice.actions

/** The window's top strip, which stands in for the system's own. */
export function TitleBar() {
  const { platform } = hostChannel.environment
  const { isTop, showMsgIframe, isSetting, unReadNum } = useTitleBarState()
  const isSignedIn = useLoginStore('loginStatus') === 'success'
  const loginService = useService(LoginService)
  const dispatch = useAppDispatch()

  function pin() {
    titleBarDots.Point_200500J06_Click_Dot(isTop ? 2 : 1)
    dispatch(toggleTop(!isTop))
  }

  function openLetters() {
    titleBarDots.Point_200500J07_Click_Dot()
    if (isSignedIn) dispatch(toggleMsgIframe())
    else loginService.showLogin()
  }

  function openSettings() {
    titleBarDots.Point_200500J08_Click_Dot()
    if (isSignedIn) dispatch(toggleSetting())
    else loginService.showLogin()
  }

  return (
    <header className={styles.bar} data-platform={platform}>
      <div className={styles.name}>
        <AppName />
      </div>
      <UpdateButton />
      <TitleBarButton label={isTop ? '取消置顶' : '置顶'} isActive={isTop} onClick={pin}>
        <Icon type="window-top" size={18} />
      </TitleBarButton>
      <TitleBarButton label="私信" isActive={showMsgIframe} onClick={openLetters}>
        <Icon type="chat" size={18} />
        {unReadNum > 0 && <b className={styles.badge}>{formatUnreadCount(unReadNum)}</b>}
      </TitleBarButton>
      <TitleBarButton label="设置" isActive={isSetting} onClick={openSettings}>
        <Icon type="base-setting" size={18} />
      </TitleBarButton>
      <WindowControls />
      <PrivateLetters />
    </header>
  )
}
