import { useRef } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { modalConfirm } from '../components/ConfirmDialog/modal-confirm'
import { defaultChannelAvatar } from '../components/default-pictures'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { useService } from '../services/service-look-up'
import { LoginService } from '../signin/login-service'
import { useLoginStore } from '../signin/my-user-info'
import { signInDots } from '../signin/sign-in-dots'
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
  const navigate = useNavigate()
  const isDiscovering = useLocation().pathname === '/channel/discover'
  return (
    <nav className={styles.menu} aria-label="频道">
      {isSignedIn ? <SignOut /> : <SignIn />}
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

function SignIn() {
  const loginService = useService(LoginService)
  return (
    <button type="button" className={styles.signIn} onClick={() => loginService.showLogin()}>
      登录
    </button>
  )
}

function SignOut() {
  const loginService = useService(LoginService)
  const avatar = useLoginStore('avatar')
  const closeQuestion = useRef(() => {})
  const askFirst = () => {
    closeQuestion.current()
    const place = { _com_chan: '1' }
    const report = (_click_results: string) =>
      signInDots.Point_ExitLogin_Click_Dot({ ...place, _click_results })
    signInDots.Point_ExitLogin_Expose_Dot(place)
    closeQuestion.current = modalConfirm({
      title: '退出登录',
      content: '是否退出登录?',
      okText: '退出登录',
      onCancel: () => report('1'),
      onOk() {
        // First, while it is known who signs out.
        report('2')
        loginService.logout()
      },
    })
  }
  return (
    <IconButton label="退出登录" className={styles.item} onClick={askFirst}>
      <img src={avatar || defaultChannelAvatar} alt="" className={styles.avatar} />
    </IconButton>
  )
}
