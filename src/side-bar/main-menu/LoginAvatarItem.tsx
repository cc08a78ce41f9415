import { useRef, useState } from 'react'
import { dot } from '../../analytics/dots'
import { Button } from '../../components/Button/Button'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { Image } from '../../components/Image/Image'
import { useService } from '../../services/service-look-up'
import { LoginService } from '../../signin/login-service'
import { useLoginStore } from '../../signin/my-user-info'
import { signInDots } from '../../signin/sign-in-dots'
import { useLockFn } from '../../timing/useLockFn'
import styles from './LoginAvatarItem.module.css'

/** The pointer may leave for this long, on its way to what it has opened. */
const LEAVE_TIME = 200

/** Signs in; shows who is signed in, and signs him out. */
export function LoginAvatarItem() {
  const loginService = useService(LoginService)
  const { token, avatar, zervaName, nickname } = useLoginStore()
  const [isOpen, setOpen] = useState(false)
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined)
  const signIn = useLockFn(() => loginService.showLogin())
  const signOut = useLockFn(async () => {
    const place = { _com_chan: '1' }
    signInDots.Point_ExitLogin_Expose_Dot(place)
    const options = { title: '退出登录', content: '是否退出登录?', okText: '退出登录' }
    const answer = await ask(options)
    const isSure = answer === 'ok'
    // First, while it is known who signs out.
    signInDots.Point_ExitLogin_Click_Dot({ ...place, _click_results: isSure ? '2' : '1' })
    if (!isSure) return
    setOpen(false)
    await loginService.logout()
  })

  const open = () => {
    clearTimeout(leaving.current)
    setOpen(Boolean(token))
  }
  const leave = () => {
    clearTimeout(leaving.current)
    leaving.current = setTimeout(() => setOpen(false), LEAVE_TIME)
  }
  function click() {
    const ext = { _is_login: token ? '1' : '0' }
    dot.click('200500J01018', ext)
    if (token) open()
    else signIn()
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the button does the same by keyboard
    <div
      className={styles.item}
      onPointerEnter={open}
      onPointerLeave={leave}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget)) leave()
      }}
      onKeyDown={({ key }) => key === 'Escape' && setOpen(false)}
    >
      <button
        type="button"
        className={token ? styles.avatar : styles.signIn}
        aria-label={token ? '我的账号' : '登录'}
        aria-expanded={isOpen}
        onClick={click}
      >
        {token ? <Image src={avatar} /> : '登录'}
      </button>
      {isOpen && token && (
        <section className={styles.card} aria-label="我的账号">
          <Image src={avatar} className={styles.picture} />
          <b>{zervaName || nickname || '昵称'}</b>
          <Button typeColor={2} onClick={signOut}>
            退出登录
          </Button>
        </section>
      )}
    </div>
  )
}
