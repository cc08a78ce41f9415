/*
 * Offers password and code sign-in under two tabs, and within the password tab a switch between a
 * username form and an overseas phone form. The two choices are separate states, so going to the
 * code tab and back finds the same password form as before. Panels and forms are hidden rather
 * than unmounted. The value of the chosen tab doubles as the type that is sent to the statistics.
 */
import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import { useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { PcPointServices } from '../../../../analytics/pc-point-services'
import { Look } from '../../../../look/Look'
import { useSubWindowState } from '../../../subWindowStore'
import { SiteLink } from '../SiteLink'
import styles from './AccountLoginPanel.module.css'
import { OverseasPhoneLoginForm } from './OverseasPhoneLoginForm'
import { UsernameLoginForm } from './UsernameLoginForm'
import { ValidateCodeLoginForm } from './ValidateCodeLoginForm'

/** As the statistics count them. */
const PASSWORD = '1'
const CODE = '2'

/** Signs in with an account. All forms stay, so that each keeps what was typed. */
export function AccountLoginPanel() {
  const [tab, setTab] = useState(PASSWORD)
  const [isOverseas, setIsOverseas] = useState(false)
  const passwordPanel = useRef<HTMLDivElement>(null)
  // The panel can stay mounted while its window is hidden, so being mounted doesn't tell whether
  // it is seen.
  const { isOpenedOrInFrontend } = useSubWindowState()

  // Counts one exposure per showing and per change of tab. Opening, choosing the code tab, hiding
  // and showing again sends '1', '2', nothing, then '2', since the tab outlives the hiding.
  useEffect(() => {
    if (isOpenedOrInFrontend) PcPointServices.Point_200500J01019_Expose_dot({ _com_type: tab })
  }, [isOpenedOrInFrontend, tab])

  // flushSync has the new form rendered before the next statement runs. With a plain state update
  // the query below would still find the form that is being left.
  const switchTo = (overseas: boolean) => {
    // The button that was used goes with its form.
    flushSync(() => setIsOverseas(overseas))
    // Relies on each form putting its isHidden on the form element as the hidden attribute. Where
    // nothing matches, the focus stays as it is.
    passwordPanel.current?.querySelector<HTMLElement>('form:not([hidden]) input')?.focus()
  }

  return (
    <section className={styles.panel} aria-label="账号登录">
      <Look>
        <Tabs
          className={styles.tabs}
          value={tab}
          onChange={(_event, chosen) => setTab(chosen)}
          selectionFollowsFocus
        >
          <Tab
            className={styles.tab}
            value={PASSWORD}
            label="密码登录"
            id="password-tab"
            aria-controls="password-panel"
          />
          <Tab
            className={styles.tab}
            value={CODE}
            label="验证码登录"
            id="code-tab"
            aria-controls="code-panel"
          />
        </Tabs>
      </Look>
      <div
        ref={passwordPanel}
        role="tabpanel"
        id="password-panel"
        aria-labelledby="password-tab"
        className={styles.forms}
        hidden={tab !== PASSWORD}
      >
        <UsernameLoginForm isHidden={isOverseas} onOverseas={() => switchTo(true)} />
        <OverseasPhoneLoginForm isHidden={!isOverseas} onUsername={() => switchTo(false)} />
        <p className={styles.terms}>
          登录即代表同意
          <SiteLink path="/cms/docs/privacy.shtml">《隐私政策》</SiteLink>
          <SiteLink path="/cms/docs/conduct.shtml">《社区行为规范》</SiteLink>
        </p>
      </div>
      <div
        role="tabpanel"
        id="code-panel"
        aria-labelledby="code-tab"
        className={styles.forms}
        hidden={tab !== CODE}
      >
        <ValidateCodeLoginForm />
        <p className={styles.terms}>
          未注册的手机号验证通过后将自动注册并登录
          <br />
          注册即代表同意
          <SiteLink path="/cms/docs/agreement.shtml">《注册协议》</SiteLink>
          <SiteLink path="/cms/docs/privacy.shtml">《隐私政策》</SiteLink>
          <SiteLink path="/cms/docs/conduct.shtml">《社区行为规范》</SiteLink>
        </p>
      </div>
    </section>
  )
}
