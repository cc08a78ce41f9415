import { useAppSelector } from '../../store/app-hooks'
import { PageTitle } from '../PageTitle'
import { OnlineCountSwitch } from './OnlineCountSwitch'

/** What concerns the whole channel. */
export function BaseSettingPage({ firstChannelId }: { firstChannelId: number }) {
  const mayManage = useAppSelector(
    (state) => state.permissionReducer.lv1ChannelPermissionData.moreManage,
  )
  return (
    <>
      <PageTitle>通用设置</PageTitle>
      {mayManage ? <OnlineCountSwitch firstChannelId={firstChannelId} /> : '展示在线人数'}
    </>
  )
}
