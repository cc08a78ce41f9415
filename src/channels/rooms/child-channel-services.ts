import { from, map, type Observable } from 'rxjs'
import { SUB_CHANNEL_RIGHT } from '#common/identity-groups'
import { logToFile } from '../../log/page-log'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { Service } from '../../signin/service-base'
import { change, dataOf, read, rowsOf } from '../channel-api'
import type { Id } from '../me/multi-user'
import { groupSlice } from './groups'
import { subChannelSlice } from './sub-channels'

interface Right {
  /** One of `SUB_CHANNEL_RIGHT`. */
  type: number
  identityGroupList: Id[]
}

interface GroupList {
  groupList?: { secondChannelList?: { secondChannelId: Id; permissionList?: Right[] }[] }[]
}

/** What the managers of a sub-channel can change. Further fields go back as they came. */
export interface SubChannelSettings {
  id?: Id
  permissionArray?: Right[]
  [field: string]: unknown
}

/** Whose posts or on which topic a sub-channel can gather. */
interface Source {
  hashUid: Id
  nickname: string
  [field: string]: unknown
}

/** Looks after single sub-channels. */
export class ChildChannelServices extends Service {
  getTopicList = (current: number, size = 10): Promise<Source[]> =>
    search('topic/list', { current, size }, 'id', 'name')

  searchTopicList = (topic: string): Promise<Source[]> => search('topic', { topic }, 'id', 'name')

  searchAndGetCreator = (nickname: string): Promise<Source[]> =>
    search('creator', { nickname }, 'uid', 'nickname')

  getGroupList = (firstChannelId: number) =>
    from(read<GroupList>('group/rank/list', { firstChannelId }))

  /**
   * By sub-channel, the identity groups that alone may view it or speak in it.
   * @offered
   */
  requestSecondChannelsIdentity(firstChannelId: number): Observable<{
    subChannelsIdentityOfView: Record<Id, Id[]>
    subChannelsIdentityOfVoice: Record<Id, Id[]>
  }> {
    return from(dataOf(this.getGroupList(firstChannelId))).pipe(
      map((data) => {
        const groups = data?.groupList ?? []
        return {
          subChannelsIdentityOfView: groupsByRight(groups, SUB_CHANNEL_RIGHT.VIEW),
          subChannelsIdentityOfVoice: groupsByRight(groups, SUB_CHANNEL_RIGHT.SPEAK),
        }
      }),
    )
  }

  /**
   * Empty where there is no answer.
   * @offered
   */
  async getSubChannelInfo(firstChannelId?: Id, secondChannelId?: Id): Promise<SubChannelSettings> {
    if (!firstChannelId || !secondChannelId) return {}
    const params = { firstChannelId, secondChannelId }
    const reply = await read<{ permissionList?: Right[] }>('second/config/info', params)
    if (!reply?.data) return {}
    const { permissionList: permissionArray } = reply.data
    return { ...reply.data, id: secondChannelId, ...(permissionArray && { permissionArray }) }
  }

  updateSecondChannelInfo({ permissionArray, ...settings }: SubChannelSettings) {
    const rights = permissionArray && { permissionList: JSON.stringify(permissionArray) }
    return change('second/config/edit', { ...settings, ...rights }, '修改')
  }

  async deleteSecondChannel(firstChannelId: number, secondChannelId: number) {
    const place = { firstChannelId, secondChannelId }
    const reply = await change('second/config/delete', place, '删除')
    if (reply?.error === 0) this.#forget(firstChannelId, secondChannelId)
    return reply
  }

  getLv2ChannelSettingDialogData = (secondChannelId: number) =>
    from(read('v3/second/querySecondInfo', { secondChannelId }))

  getLv2RightMenusSettingData = (firstChannelId: number, secondChannelId: number) =>
    from(
      read<{ secondChannelRightMenuList?: string[] }>('v3/second/rightMenuList', {
        firstChannelId,
        secondChannelId,
      }),
    )

  /** First from the lists, or the way out leads back to it. */
  #forget(firstChannelId: number, secondChannelId: number): void {
    logToFile('info', '删除子频道成功')
    const open = this.getState().common.channel
    // Where it is linked in, it stands in the open channel's list as well.
    for (const firstChannelID of new Set([firstChannelId, open.firstChannelId])) {
      const place = { firstChannelID, secondChannelID: secondChannelId }
      this.dispatch(groupSlice.actions.removeSecondChannelFromGroup(place))
    }
    if (secondChannelId === open.secondChannelId) {
      const exits = getSingleInstance(StreamServices).getStream('EXIT_SUB_CHANNEL_HANDLE')
      exits.next(open.firstChannelId)
    }
    this.dispatch(subChannelSlice.actions.removeSecondChannels({ delIDs: [secondChannelId] }))
  }
}

/** Fails with the server's words. */
async function search(path: string, params: object, id: string, name: string): Promise<Source[]> {
  const items = await rowsOf(read<Record<string, unknown>[]>(`user/search/${path}`, params))
  return items.map((item) => ({
    ...item,
    hashUid: item[id] as Id,
    nickname: String(item[name] ?? ''),
  }))
}

function groupsByRight(groups: NonNullable<GroupList['groupList']>, type: number) {
  const subChannels = groups.flatMap(({ secondChannelList = [] }) => secondChannelList)
  const entries = subChannels.flatMap(({ secondChannelId, permissionList = [] }) =>
    permissionList
      .filter((right) => right.type === type)
      .map(({ identityGroupList: ids }) => [secondChannelId, Array.isArray(ids) ? ids : []]),
  )
  return Object.fromEntries(entries) as Record<Id, Id[]>
}
