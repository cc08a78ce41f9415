import { isChannelId } from '#common/channel-ids'
import type { SubChannelType } from '#common/channel-kinds'
import { dataOf, read } from '../channels/channel-api'
import { firstChannelsSlice, selectFirstChannelById } from '../channels/first-channels'
import { selectSubChannelInfoById, subChannelSlice } from '../channels/rooms/sub-channels'
import { getStore } from '../store/app-store'

interface NoticeChannelNames {
  firstChannelID: number
  firstChannelName: string
  firstChannelHeadUrl: string
  secondChannelID: number
  secondChannelName: string
}

interface ComplexBaseInfo {
  firstChannelId: number
  firstChannelName: string
  firstChannelHeadUrl: string
  secondChannelId: number
  secondChannelName: string
  secondChannelType: SubChannelType
  secondChannelBizType: number
}

/** What a room and its channel are called. The names are empty where they can't be had. */
export async function getChannelInfo(fid: number, sid: number): Promise<NoticeChannelNames> {
  const state = getStore().getState()
  const channel = selectFirstChannelById(state, fid)
  const room = selectSubChannelInfoById(state, sid)
  if (channel?.name && room?.secondChannelName) {
    return {
      firstChannelID: fid,
      firstChannelName: channel.name,
      firstChannelHeadUrl: String(channel.headUrl ?? ''),
      secondChannelID: sid,
      secondChannelName: room.secondChannelName,
    }
  }
  const info = await getChannelComplexBaseInfo(fid, sid)
  return {
    firstChannelID: info?.firstChannelId ?? fid,
    firstChannelName: info?.firstChannelName ?? '',
    firstChannelHeadUrl: info?.firstChannelHeadUrl ?? '',
    secondChannelID: info?.secondChannelId ?? sid,
    secondChannelName: info?.secondChannelName ?? '',
  }
}

/** Keeps the names, so that the next notice has them at once. */
async function getChannelComplexBaseInfo(firstChannelId: number, secondChannelId: number) {
  const place = { firstChannelId, secondChannelId }
  const info = await dataOf(read<ComplexBaseInfo>('v3/second/secondChannelComplexBaseInfo', place))
  if (!info) return undefined
  const { dispatch } = getStore()
  if (isChannelId(info.firstChannelId)) {
    dispatch(
      firstChannelsSlice.actions.upsertFirstChannelInfo({
        id: info.firstChannelId,
        name: info.firstChannelName,
        headUrl: info.firstChannelHeadUrl,
      }),
    )
  }
  if (isChannelId(info.secondChannelId)) {
    const { secondChannelId, secondChannelName, secondChannelType, secondChannelBizType } = info
    dispatch(
      subChannelSlice.actions.upsertOneSecondChannelInfo({
        secondChannelId,
        secondChannelName,
        secondChannelType,
        secondChannelBizType,
      }),
    )
  }
  return info
}
