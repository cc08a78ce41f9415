import { QRCodeSVG } from 'qrcode.react'
import { useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { Button } from '../../../components/Button/Button'
import { Spinner } from '../../../components/Spinner/Spinner'
import { LatestLoad } from '../../../services/latest-load'
import { getSetting } from '../../../services/settings'
import { useSubWindowState } from '../../../subwindow/subWindowStore'
import { getPCClientUserInfo, type RunningClient } from '../../quick-login'
import { SiteLink } from '../SiteLink'
import { useLoginDialogStore } from '../store/LoginStoreProvider'
import { PhonePicture } from './PhonePicture'
import styles from './QRCodeLoginPanel.module.css'
import { useScanLogin } from './useScanLogin'

/** By how many running clients stand below the code. */
const CODE_SIZES = [170, 150, 100]

/** Stands where the code will be, in the same density. */
const placeholder = () =>
  `${getSetting('PASSPORT_HOST')}/scan/checkLogin?scan_code=0123456789abcdef0123456789abcdef`

/** Signs in with the phone, or as the user of another client on this computer. */
export function QRCodeLoginPanel() {
  const { isOpenedOrInFrontend } = useSubWindowState()
  const { scan, refreshCode } = useScanLogin(isOpenedOrInFrontend)
  const clients = useRunningClients(isOpenedOrInFrontend)
  const loginByPCCode = useLoginDialogStore((store) => store.loginByPCCode)
  const box = useRef<HTMLDivElement>(null)

  const askForNewCode = () => {
    // The button that was used goes with what it stood in.
    flushSync(() => void refreshCode())
    box.current?.focus()
  }

  return (
    <section className={styles.panel} aria-labelledby="scan-heading">
      <h1 id="scan-heading" className={styles.heading}>
        ZervaAPP扫码登录
      </h1>
      {scan.step === 'scanned' ? (
        <div className={styles.scanned}>
          <PhonePicture />
          <p role="status">请在手机上确认登录</p>
          <Button typeColor={0} onClick={askForNewCode}>
            返回扫描二维码
          </Button>
        </div>
      ) : (
        <div ref={box} tabIndex={-1} className={styles.box} data-usable={scan.step === 'waiting'}>
          <QRCodeSVG
            value={scan.step === 'waiting' ? scan.qrCodeInfo.url : placeholder()}
            level="H"
            size={CODE_SIZES[clients.length]}
            title="登录二维码"
          />
          {scan.step === 'loading' && (
            <div className={styles.busy}>
              <Spinner />
            </div>
          )}
          {scan.step === 'expired' && (
            <div className={styles.expired}>
              <p role="status">二维码已失效</p>
              <Button onClick={askForNewCode}>点击刷新</Button>
            </div>
          )}
        </div>
      )}
      {clients.map((client) => (
        <button
          key={client.method}
          type="button"
          className={styles.client}
          data-hint={client.nickname}
          onClick={async ({ currentTarget }) => {
            await loginByPCCode(client)
            // Where the sign-in came to nothing: it covered the window and took the focus.
            currentTarget.focus()
          }}
        >
          <img src={client.icon} alt="" className={styles.icon} />
          {client.method === 'toolClient' ? 'Tessa客户端在线' : 'PC客户端在线'}
        </button>
      ))}
      <p className={styles.hint}>
        在<SiteLink path="/client#mobile">ZervaAPP</SiteLink>-我的页面，打开扫一扫
      </p>
    </section>
  )
}

function useRunningClients(isShown: boolean): RunningClient[] {
  const [clients, setClients] = useState<RunningClient[]>([])
  const [searches] = useState(() => new LatestLoad())
  useEffect(() => {
    if (!isShown) return
    const isWanted = searches.start()
    getPCClientUserInfo().then(({ pcClient, toolClient }) => {
      if (!isWanted()) return
      setClients([pcClient, toolClient].flatMap((client) => (client?.is_login ? [client] : [])))
    })
    return () => searches.end()
  }, [isShown, searches])
  return clients
}
