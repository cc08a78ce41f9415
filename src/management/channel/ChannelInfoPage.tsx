import { isEqual } from 'es-toolkit'
import { type ComponentProps, useEffect, useEffectEvent, useState } from 'react'
import { dot } from '../../analytics/dots'
import { change } from '../../channels/channel-api'
import { channelRequests } from '../../channels/channel-requests'
import { ChannelServices } from '../../channels/channel-services'
import { useFirstChannelInfoByID } from '../../channels/current-channel'
import { useLoaded } from '../../channels/useLoaded'
import { ChannelImageUpload } from '../../components/ChannelImageUpload/ChannelImageUpload'
import { ChannelNameInput } from '../../components/ChannelNameInput/ChannelNameInput'
import { notify } from '../../components/ToastHost/notify'
import { useService } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import { hasEmoji } from '../../text/character-rule'
import { useLockFn } from '../../timing/useLockFn'
import { PageTitle } from '../PageTitle'
import { useChanges } from '../useChanges'
import { ArrivalRoom } from './ArrivalRoom'
import styles from './channel-manage.module.css'

/** How a channel presents itself, and where newcomers arrive. */
export function ChannelInfoPage({ firstChannelId }: { firstChannelId: number }) {
  const channelServices = useService(ChannelServices)
  const channel = useFirstChannelInfoByID(firstChannelId)
  const saved = {
    name: channel.name ?? '',
    headUrl: channel.headUrl ?? '',
    bannerUrl: channel.bannerUrl ?? '',
  }
  const mayRename = useAppSelector(
    (state) => state.permissionReducer.lv1ChannelPermissionData.nameEdit,
  )
  const [pictures] = useLoaded(() =>
    change<{ hasPermission?: boolean }>(
      'v3/first/checkImgEditPermission',
      { firstChannelId },
      null,
    ),
  )
  const { changes, edit, reset, settle } = useChanges(saved)
  const look = { ...saved, ...changes }
  const [isSaving, setSaving] = useState(false)
  const _pinid = String(firstChannelId)

  const start = useEffectEvent(() => {
    dot.view('200500J0100C', { _pinid, _b_name: `{1, ${saved.name}}` })
    dot.view('200500J0100C', { _pinid, _b_name: `{2, ${channel.defaultSecondChannelId}}` })
    // The arrival room may have been renamed or deleted since the channel was entered.
    channelServices.getLv1ChannelInfo(firstChannelId, true)
  })
  useEffect(() => start(), [])

  const save = useLockFn(async () => {
    if (hasEmoji(look.name)) {
      notify('info', '频道名称不能含有emoji')
      return
    }
    if (look.bannerUrl !== saved.bannerUrl) dot.click('200500J0N004', { _pinid })
    if (look.headUrl !== saved.headUrl) dot.click('200500J0N003', { _pinid })
    setSaving(true)
    const reply = await channelRequests.updateChannelInfo({ firstChannelId, ...changes })
    setSaving(false)
    if (reply?.error !== 0) return
    channelServices.updateFirstChannelInfo(firstChannelId, changes)
    settle()
    channelServices.getLv1ChannelInfo(firstChannelId, true)
  })
  return (
    <>
      <PageTitle
        isChanged={!isEqual(look, saved)}
        isSaving={isSaving}
        onReset={reset}
        onSave={save}
      >
        频道信息
      </PageTitle>
      <section className={styles.field}>
        <h3>频道名称</h3>
        <ChannelNameInput
          defaultValue={look.name}
          onChange={(name) => edit({ name })}
          placeholder="最开始展示默认的频道名称"
          maxLimit={24}
          customScaleNum={0.5}
          measure={channelServices.calcTextLength}
          disabled={!mayRename}
        />
      </section>
      {pictures?.hasPermission && (
        <div className={styles.pictures}>
          <Picture
            title="头像"
            value={look.headUrl}
            onChange={(headUrl) => edit({ headUrl })}
            fileWidth={512}
            fileHeight={512}
            source="firstChannelIcon"
          />
          <Picture
            title="封面"
            value={look.bannerUrl}
            onChange={(bannerUrl) => edit({ bannerUrl })}
            fileWidth={900}
            fileHeight={540}
            source="firstChannelBanner"
          />
        </div>
      )}
      <ArrivalRoom firstChannelId={firstChannelId} />
    </>
  )
}

type PictureProps = ComponentProps<typeof ChannelImageUpload> & { title: string }

const Picture = ({ title, ...upload }: PictureProps) => (
  <section className={styles.field}>
    <h3>{title}</h3>
    <ChannelImageUpload {...upload} mode="simple" fileSize={20} fileSelectorText={`修改${title}`} />
  </section>
)
