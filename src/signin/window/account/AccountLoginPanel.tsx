/*
 * Shows the account sign-in forms under two tabs, one for a password and one for a code by phone.
 * Its state holds the method in view and, apart from that, which of the two password forms was
 * used last. Those two forms ask to be swapped for each other through callbacks that end in
 * switchTo, while the tabs change the method alone. Since hidden forms stay mounted, moving the
 * focus means finding the visible one first.
 */
import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import { useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { Look } from '../../../look/Look'
import { useSubWindowState } from '../../../subwindow/subWindowStore'
import { signInDots } from '../../sign-in-dots'
import { SiteLink } from '../SiteLink'
import styles from './AccountLoginPanel.module.css'
import { OverseasPhoneLoginForm } from './OverseasPhoneLoginForm'
import { UsernameLoginForm } from './UsernameLoginForm'
import { ValidateCodeLoginForm } from './ValidateCodeLoginForm'

const LoginMethod = {
  Username: 'username',
  OverseasPhone: 'overseas_phone',
  PhoneValidateCode: 'phone_validate_code',
} as const
type LoginMethod = (typeof LoginMethod)[keyof typeof LoginMethod]

/** Signs in with an account. All forms stay, so that each keeps what was typed. */
export function AccountLoginPanel() {
  const [method, setMethod] = useState<LoginMethod>(LoginMethod.Username)
  // Value of the password tab, so that the tab leads back to the form used last. After a switch to
  // the overseas form both states are 'overseas_phone'; the code tab then changes only method, and
  // the password tab brings 'overseas_phone' back.
  const [passwordMethod, setPasswordMethod] = useState<LoginMethod>(LoginMethod.Username)
  const isByCode = method === LoginMethod.PhoneValidateCode
  const panel = useRef<HTMLElement>(null)
  const { isOpenedOrInFrontend } = useSubWindowState()

  // Reports when the window opens or comes to the front, and when the tab changes while it is
  // there. Swapping the two password forms leaves isByCode false, so it reports nothing.
  useEffect(() => {
    if (!isOpenedOrInFrontend) return
    signInDots.Point_200500J01019_Expose_dot({ _com_type: isByCode ? '2' : '1' })
  }, [isOpenedOrInFrontend, isByCode])

  // By the time a tab is clicked its panel is in view: the mouse press focuses the tab, and
  // selectionFollowsFocus selects it before the click arrives.
  const focusForm = () => {
    const fields = '[role=tabpanel]:not([hidden]) form:not([hidden]) input[name]'
    panel.current?.querySelector<HTMLElement>(fields)?.focus()
  }
  const switchTo = (chosen: LoginMethod) => {
    // The button that was used goes with its form.
    flushSync(() => {
      // Both change together, because the value of Tabs has to match one of its tabs and the
      // password tab carries passwordMethod.
      setMethod(chosen)
      setPasswordMethod(chosen)
    })
    // Works only after the flush: before it, the query would still find the form that is being
    // left.
    focusForm()
  }

  return (
    <section ref={panel} className={styles.panel} aria-label="账号登录">
      <Look>
        <Tabs
          className={styles.tabs}
          value={method}
          onChange={(_event, chosen) => setMethod(chosen)}
          selectionFollowsFocus
          // Not by keyboard, which goes on from the chosen tab.
          onClick={({ detail: clicks }) => clicks > 0 && focusForm()}
        >
          <Tab
            className={styles.tab}
            value={passwordMethod}
            label="密码登录"
            id="password-tab"
            aria-controls="password-panel"
          />
          <Tab
            className={styles.tab}
            value={LoginMethod.PhoneValidateCode}
            label="验证码登录"
            id="code-tab"
            aria-controls="code-panel"
          />
        </Tabs>
      </Look>
      <div
        role="tabpanel"
        id="password-panel"
        aria-labelledby="password-tab"
        className={styles.forms}
        hidden={isByCode}
      >
        <UsernameLoginForm
          isHidden={passwordMethod !== LoginMethod.Username}
          onOverseas={() => switchTo(LoginMethod.OverseasPhone)}
        />
        <OverseasPhoneLoginForm
          isHidden={passwordMethod !== LoginMethod.OverseasPhone}
          onUsername={() => switchTo(LoginMethod.Username)}
        />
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
        hidden={!isByCode}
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
