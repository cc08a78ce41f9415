import dayjs from 'dayjs'
import { dot } from '../../analytics/dots'
import { change } from '../../channels/channel-api'
import { ChannelServices } from '../../channels/channel-services'
import { useFirstChannelInfoByID } from '../../channels/current-channel'
import { useOtherJoinedFirstChannelId } from '../../channels/me/my-user-data'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { useService } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import { useLockFn } from '../../timing/useLockFn'
import { useMountedSignal } from '../../timing/useMountedSignal'
import styles from './DissolveControl.module.css'
import { dissolve } from './dissolve'

const FOUNDED_BY_USER = 2

interface ChannelProps {
  firstChannelId: number
}

/** For those who may give up the channel, or think better of it while it still exists. */
export function DissolveControl({ firstChannelId }: ChannelProps) {
  const { createSource, channelCloseStatus = 0 } = useFirstChannelInfoByID(firstChannelId)
  const mayClose = useAppSelector(
    (state) => state.permissionReducer.lv1ChannelPermissionData.closeChannel,
  )
  if (!mayClose || createSource !== FOUNDED_BY_USER) return null
  if (channelCloseStatus === 0) return <DissolveChannelButton firstChannelId={firstChannelId} />
  if (channelCloseStatus === 1) return <CancelDissolveButton firstChannelId={firstChannelId} />
  return null
}

function DissolveChannelButton({ firstChannelId }: ChannelProps) {
  const getSignal = useMountedSignal()
  const next = useOtherJoinedFirstChannelId(firstChannelId)
  const confirm = () => {
    dot.click('200500J0N001', { _pinid: String(firstChannelId), _b_name: '解散' })
    const options = {
      title: '你正在解散频道',
      width: 516,
      reverseFooterButton: true,
      isDangerous: true,
      content:
        '解散后频道无法恢复，所有成员将无法查看和使用该频道；该频道产生的聊天记录、动态等内容将被清除，且无法进行恢复',
      contentStyle: { textAlign: 'left' },
      okIsAsync: true,
      onOk: () => dissolve(firstChannelId, next).then(() => true),
    } as const
    ask(options, getSignal())
  }
  return (
    <button type="button" className={styles.dissolve} onClick={confirm}>
      解散频道
    </button>
  )
}

function CancelDissolveButton({ firstChannelId }: ChannelProps) {
  const channelServices = useService(ChannelServices)
  const { channelDelayCloseTime: end } = useFirstChannelInfoByID(firstChannelId)
  const cancel = useLockFn(async () => {
    dot.click('200500J0N001', { _pinid: String(firstChannelId), _b_name: '取消解散' })
    const texts = { success: '取消解散成功' }
    const reply = await change('v3/first/cancelCloseChannel', { firstChannelId }, texts)
    if (reply?.error !== 0) return
    channelServices.updateFirstChannelInfo(firstChannelId, { channelCloseStatus: 0 })
    channelServices.getLv1ChannelInfo(firstChannelId, true)
  })
  return (
    <button
      type="button"
      data-hint={end && `频道将于${dayjs.unix(end).format('YYYY-MM-DD HH:mm')}后解散`}
      data-hint-placement="top"
      className={styles.dissolve}
      onClick={cancel}
    >
      取消解散频道
    </button>
  )
}
