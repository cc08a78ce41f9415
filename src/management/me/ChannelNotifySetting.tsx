import { useEffect, useEffectEvent } from 'react'
import { dot } from '../../analytics/dots'
import { change } from '../../channels/channel-api'
import { configSlice, selectFirstChannelConfig } from '../../channels/notify/channel-config'
import { NotifyConfigService } from '../../channels/notify/notify-config-service'
import { selectGroupListOfFirstChannel } from '../../channels/rooms/groups'
import { Dialog } from '../../components/Dialog/Dialog'
import { SwitchRow } from '../../components/SettingRow/SettingRow'
import { useService } from '../../services/service-look-up'
import { useAppDispatch, useAppSelector } from '../../store/app-hooks'
import { getStore } from '../../store/app-store'
import { useSaves } from '../../timing/useSaves'
import styles from './ChannelNotifySetting.module.css'

const NOTIFY_TYPES = { channelNotifyStatus: 1, identityNotifyStatus: 3 } as const

interface ChannelNotifySettingProps {
  firstChannelId: number
  onClose: () => void
}

export function ChannelNotifySetting({ firstChannelId, onClose }: ChannelNotifySettingProps) {
  const _pinid = String(firstChannelId)
  const [channelStatus, setChannelStatus] = useStatus(firstChannelId, 'channelNotifyStatus')
  const [identityStatus, setIdentityStatus] = useStatus(firstChannelId, 'identityNotifyStatus')
  const report = useEffectEvent(() =>
    dot.expose('200500J02008', { _pinid, _is_open: String(identityStatus ?? 0) }),
  )
  useEffect(() => report(), [])

  function toggleChannel() {
    const isQuiet = channelStatus === 0
    const groups = selectGroupListOfFirstChannel(getStore().getState(), firstChannelId)
    const _s_pinid_list = groups.flatMap(({ sidList }) => sidList ?? []).join(',')
    dot.click('200500J01007', { _pinid, _s_pinid_list, _is_open: isQuiet ? '0' : '1' })
    setChannelStatus(isQuiet ? 1 : 0)
  }
  async function toggleIdentity() {
    const wanted = identityStatus === 1 ? 0 : 1
    const isSaved = await setIdentityStatus(wanted)
    const _radio_ck_res = String(isSaved ? wanted : (identityStatus ?? 0))
    dot.click('200500J02008', { _pinid, _radio_ck_res })
  }
  return (
    <Dialog
      open
      title="消息通知"
      width={480}
      showFooter={false}
      contentNoPadding
      className={styles.switches ?? ''}
      onClose={onClose}
    >
      <SwitchRow
        name="频道消息免打扰"
        description="开启后，频道内仅有@我时通知我"
        isOn={channelStatus === 0}
        onToggle={toggleChannel}
      />
      <SwitchRow
        name="允许免打扰下接收@身份组"
        description="开启后，子频道勿扰下你在的身份组被@时会通知你"
        isOn={identityStatus === 1}
        onToggle={toggleIdentity}
      />
    </Dialog>
  )
}

/** One of the user's switches for the channel, which holds at once; nothing until it is known. */
function useStatus(id: number, field: keyof typeof NOTIFY_TYPES) {
  const notifyConfig = useService(NotifyConfigService)
  const dispatch = useAppDispatch()
  const value = useAppSelector((state) => selectFirstChannelConfig(state, id)?.[field])
  const saves = useSaves<number | undefined>({
    value,
    async save(notifyStatus) {
      const fields = { firstChannelId: id, notifyType: NOTIFY_TYPES[field], notifyStatus }
      const reply = await change('notify/firstSet', fields, null)
      return reply?.error === 0
    },
    show: (status) =>
      dispatch(
        configSlice.actions.updateFirstChannelConfigByID({ id, changes: { [field]: status } }),
      ),
  })
  async function set(status: number): Promise<boolean> {
    const isSaved = await saves.set(status)
    // The rooms' own switches depend on it.
    if (saves.isIdle) notifyConfig.updateChannelNotifyStateByFirstChannelID(id)
    return isSaved
  }
  return [value, set] as const
}
