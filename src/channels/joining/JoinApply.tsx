import { useState } from 'react'
import { isPostType } from '#common/channel-kinds'
import { TrackerExposure } from '../../analytics/TrackerExposure'
import { Button } from '../../components/Button/Button'
import { useService } from '../../services/service-look-up'
import { ChannelServices } from '../channel-services'
import { useCheckIsLv1Visitor } from '../me/membership'
import { useQueryGroupBySubChannelId } from '../rooms/sub-channel-views'
import { useSecondChannelInfoByID } from '../rooms/sub-channels'
import { useCurrentVisitChannelID, useIsChannelGone } from '../visit/current-visit'
import styles from './JoinApply.module.css'
import { joinDots } from './join-dots'

/** Stands below a room for who is no member of its channel, and makes him one. */
export function JoinApply({ noPadding = false }: { noPadding?: boolean }) {
  const isVisitor = useCheckIsLv1Visitor()
  const isGone = useIsChannelGone()
  const channelServices = useService(ChannelServices)
  const { firstChannelId, secondChannelId } = useCurrentVisitChannelID()
  const type = useSecondChannelInfoByID(secondChannelId)?.secondChannelType
  const groupId = useQueryGroupBySubChannelId(secondChannelId)
  const [joining, setJoining] = useState<number>()
  if (!isVisitor || !firstChannelId || isGone) return null

  const place = {
    _pinid: firstChannelId,
    _s_pinid: secondChannelId,
    _group_id: groupId ?? 0,
    _zpindao_type: type,
  }
  async function join() {
    setJoining(firstChannelId)
    await channelServices.joinChannel(firstChannelId, {
      onJoinResultFulfilled: ({ error, msg, accessTypeId = '' }) =>
        joinDots.Point_200500J0H_Click_Dot({
          ...place,
          _com_id: String(accessTypeId),
          _status: error === 0 ? '1' : `2#${msg || '网络异常'}`,
        }),
    })
    setJoining((current) => (current === firstChannelId ? undefined : current))
  }

  const isJoining = joining === firstChannelId
  return (
    <TrackerExposure
      key={`${firstChannelId}-${secondChannelId}`}
      exportCallback={() => joinDots.Point_200500J0G_Expose_Dot(place)}
    >
      <div className={styles.bar} data-flush={noPadding}>
        <span>您尚未加入, 无法在频道内{isPostType(type) ? '发帖' : '发言'}</span>
        <Button onClick={join} disabled={isJoining}>
          {isJoining ? '加入中...' : '加入频道'}
        </Button>
      </div>
    </TrackerExposure>
  )
}
