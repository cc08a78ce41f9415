import { shallowEqual } from 'react-redux'
import { ChannelType } from '#common/channel-kinds'
import { URL_SOURCE } from '#common/url-source'
import { dot } from '../../analytics/dots'
import { ChannelServices } from '../../channels/channel-services'
import { RouteService } from '../../channels/entering/route-service'
import { selectFirstChannelById } from '../../channels/first-channels'
import { multiUserSlice } from '../../channels/me/multi-user'
import { selectByIdForMyFirstChannel } from '../../channels/me/my-user-data'
import { readPlace } from '../../channels/visit/place'
import { Image } from '../../components/Image/Image'
import { toBadge } from '../../components/Image/message-badge'
import { useService } from '../../services/service-look-up'
import { useLoginStore } from '../../signin/my-user-info'
import { useAppDispatch, useAppSelector } from '../../store/app-hooks'
import { DataCenter } from '../../store/data-center'
import { LOCAL_STORAGE_FROM_TYPE } from '../../store/keys'
import styles from './FirstChannelItem.module.css'

/** How analytics name this way into a channel. */
const FROM_SIDE_BAR = 2

interface FirstChannelItemProps {
  id: number
  isOpen: boolean
  tabIndex: 0 | -1
}

export function FirstChannelItem({ id, isOpen, tabIndex }: FirstChannelItemProps) {
  const channel = useAppSelector((state) => selectFirstChannelById(state, id))
  const notify = useAppSelector((state) => {
    const { hasAtMessage, atMessageCount, messageCount, realUnreadMessage } =
      selectByIdForMyFirstChannel(state, id) ?? {}
    return { hasAtMessage, atMessageCount, messageCount, realUnreadMessage }
  }, shallowEqual)
  const uid = useLoginStore('uid')
  const dispatch = useAppDispatch()
  const routeService = useService(RouteService)
  const channelServices = useService(ChannelServices)
  const name = channel?.name ?? ''

  function open() {
    if (isOpen) return
    const _pinid = String(readPlace().firstChannelId)
    dispatch(multiUserSlice.actions.updatePostSubChannelTimeStamp({ uid, data: {} }))
    routeService.jumpFirstChannel(id, URL_SOURCE.左侧频道列表)
    const ext = { _pinid, _to_pinid: id, _badge_status: toBadge(notify).kind }
    dot.click('200500J0I', ext)
    DataCenter.localStorage.set(LOCAL_STORAGE_FROM_TYPE, { source: FROM_SIDE_BAR })
    channelServices.clearNotInsideChannels()
  }
  return (
    <button
      type="button"
      data-main
      data-role="channelavatar"
      data-fid={id}
      data-hint={name}
      data-hint-placement="right"
      tabIndex={tabIndex}
      aria-current={isOpen}
      className={styles.item}
      onClick={open}
    >
      <Image
        src={channel?.headUrl}
        alt={name}
        className={styles.picture}
        messageNotify={notify}
        dotClassName={styles.badge ?? ''}
      />
      {channel?.type === ChannelType.diamond && <span className={styles.diamond} aria-hidden />}
    </button>
  )
}
