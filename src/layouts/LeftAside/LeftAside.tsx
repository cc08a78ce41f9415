import { useLocation, useNavigate } from 'react-router'
import { modalConfirm } from '../../components/ConfirmDialog/modal-confirm'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { LoginService } from '../../services/login-service'
import { useService } from '../../services/service-look-up'
import { useLoginStore } from '../../state/user/my-user-info'
import styles from './LeftAside.module.css'

/** The window's left side. Its second column belongs to the open channel. */
export function LeftAside({ mode }: { mode: 'default' | 'simple' }) {
  const isSignedIn = useLoginStore('loginStatus') === 'success'
  return (
    <>
      <MainMenu isSignedIn={isSignedIn} />
      {mode === 'default' && isSignedIn && <aside className={styles.column} aria-label="子频道" />}
    </>
  )
}

function MainMenu({ isSignedIn }: { isSignedIn: boolean }) {
  const loginService = useService(LoginService)
  const navigate = useNavigate()
  const isDiscovering = useLocation().pathname === '/channel/discover'
  const confirmLogout = () =>
    modalConfirm({
      title: '退出登录',
      content: '是否退出登录?',
      okText: '退出登录',
      onOk: () => loginService.logout(),
    })
  return (
    <nav className={styles.menu} aria-label="频道">
      <IconButton
        label={isSignedIn ? '退出登录' : '登录'}
        className={styles.item}
        onClick={() => (isSignedIn ? confirmLogout() : loginService.showLogin())}
      >
        <Icon type="user" size={22} />
      </IconButton>
      <IconButton
        label="发现"
        aria-pressed={isDiscovering}
        className={styles.item}
        onClick={() => navigate('/channel/discover', { replace: true })}
      >
        <Icon type="search" size={22} />
      </IconButton>
    </nav>
  )
}
