import type { ReactNode } from 'react'
import { AppName } from '../../components/AppName/AppName'
import { IconButton } from '../../components/IconButton/IconButton'
import { Loading } from '../../components/Loading/Loading'
import { CloseIcon } from '../../components/WindowIcons'
import { useSubWindowInitialParams } from '../../subwindow/subWindowStore'
import { useCloseOnEscape } from '../../subwindow/useCloseOnEscape'
import { AccountLoginPanel } from './account/AccountLoginPanel'
import { BindPhoneForm } from './binding/BindPhoneForm'
import { ShieldPicture } from './binding/ShieldPicture'
import styles from './LoginDialogBody.module.css'
import { QRCodeLoginPanel } from './scan/QRCodeLoginPanel'
import { useLoginDialogStore } from './store/LoginStoreProvider'

export function LoginDialogBody() {
  const { isReady, isOnlyBindPhone } = useSubWindowInitialParams()
  const needsPhone = useLoginDialogStore((store) => store.loginData !== undefined)
  // The page loads long before the window is first shown.
  if (!isReady) return null
  if (isOnlyBindPhone || needsPhone) return <BindView isOnlyBindPhone={Boolean(isOnlyBindPhone)} />
  return <SignInView />
}

function SignInView() {
  const loginProcessing = useLoginDialogStore((store) => store.loginProcessing)
  const showLoging = useLoginDialogStore((store) => store.showLoging)
  useCloseOnEscape(!loginProcessing)
  return (
    <>
      <Layout side={<QRCodeLoginPanel />}>
        <AccountLoginPanel />
      </Layout>
      {showLoging && <Loading content="登录中..." withBg />}
      <IconButton
        label="关闭"
        className={styles.close}
        disabled={loginProcessing}
        onClick={() => api.closeWindow()}
      >
        <CloseIcon />
      </IconButton>
    </>
  )
}

function BindView({ isOnlyBindPhone }: { isOnlyBindPhone: boolean }) {
  const isBinding = useLoginDialogStore((store) => store.loginProcessing)
  useCloseOnEscape(isOnlyBindPhone && !isBinding)
  const picture = (
    <div className={styles.picture}>
      <ShieldPicture />
      <p>告别盗号，安全畅享直播</p>
    </div>
  )
  return (
    <Layout side={picture}>
      <BindPhoneForm isOnlyBindPhone={isOnlyBindPhone} />
    </Layout>
  )
}

/** Nothing in it can be used while something runs that would have to end first. */
function Layout({ side, children }: { side: ReactNode; children: ReactNode }) {
  const isBusy = useLoginDialogStore((store) => store.loginProcessing || store.showLoging)
  return (
    <div className={styles.window} inert={isBusy}>
      <div className={styles.dragStrip} data-platform={hostChannel.environment.platform}>
        <AppName />
      </div>
      <aside className={styles.side}>{side}</aside>
      <main className={styles.main}>{children}</main>
    </div>
  )
}
