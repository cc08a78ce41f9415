import { useEffect, useEffectEvent, useState } from 'react'
import { dot } from '../../analytics/dots'
import { useFirstChannelInfoByID } from '../../channels/current-channel'
import { Icon } from '../../components/Icon/Icon'
import { SettingRow } from '../../components/SettingRow/SettingRow'
import { useAppSelector } from '../../store/app-hooks'
import { PageTitle } from '../PageTitle'
import styles from './channel-manage.module.css'
import { KeywordShieldPage } from './KeywordShieldPage'
import { OnlineCountSwitch } from './OnlineCountSwitch'

/** What concerns the whole channel. */
export function BaseSettingPage({ firstChannelId }: { firstChannelId: number }) {
  const [isAtKeywords, setAtKeywords] = useState(false)
  return isAtKeywords ? (
    <KeywordShieldPage firstChannelId={firstChannelId} switchPage={() => setAtKeywords(false)} />
  ) : (
    <Settings firstChannelId={firstChannelId} openKeywords={() => setAtKeywords(true)} />
  )
}

interface SettingsProps {
  firstChannelId: number
  openKeywords: () => void
}

function Settings({ firstChannelId, openKeywords }: SettingsProps) {
  const { onlineCountSwitch = 0 } = useFirstChannelInfoByID(firstChannelId)
  const mayManage = useAppSelector(
    (state) => state.permissionReducer.lv1ChannelPermissionData.moreManage,
  )
  const report = useEffectEvent(() => {
    const ext = { _pinid: String(firstChannelId), _b_name: `{3, ${onlineCountSwitch}}` }
    dot.view('200500J0100C', ext)
  })
  useEffect(() => report(), [])
  return (
    <>
      <PageTitle>通用设置</PageTitle>
      {mayManage ? (
        <OnlineCountSwitch firstChannelId={firstChannelId} />
      ) : (
        <SettingRow name="展示在线人数" />
      )}
      <button type="button" className={styles.further} onClick={openKeywords}>
        关键词屏蔽
        <Icon type="arrow-right" size={16} />
      </button>
    </>
  )
}
