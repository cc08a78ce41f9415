import { useEffect } from 'react'
import { getSetting } from '../../../services/settings'
import { settingsDots } from '../../settings-dots'
import styles from '../settings.module.css'
import { openDevToolsByClicks } from './open-dev-tools'

const mainSite = (path: string) => new URL(path, getSetting('MAIN_URL')).href

export function AboutSetting() {
  useEffect(() => settingsDots.Point_200500J09_Expose_Dot({ _b_name: '3' }), [])
  return (
    <section className={styles.about}>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: only support knows what ten clicks do */}
      <p onClick={openDevToolsByClicks}>
        {getSetting('APP_NAME')}版本号：{hostChannel.environment.version}
      </p>
      <p>
        使用即同意
        <SiteLink address={mainSite('/cms/docs/privacy.shtml')}>《隐私权政策》</SiteLink>和
        <SiteLink address={mainSite('/cms/docs/agreement.shtml')}>《用户注册协议》</SiteLink>
      </p>
      <p>
        意见反馈群：<span className={styles.copyable}>{getSetting('FEEDBACK_GROUP')}</span>
      </p>
      <p>
        客服：
        <SiteLink address={getSetting('KE_FU_URL')}>{getSetting('KE_FU_URL')}</SiteLink>
      </p>
    </section>
  )
}

const SiteLink = ({ address, children }: { address: string; children: string }) => (
  <a href={address} target="_blank" rel="noreferrer">
    {children}
  </a>
)
