import { getSetting } from '../services/settings'
import { userHttp } from '../webapi/http'
import { patience } from '../webapi/patience'
import { askingAnew } from '../webapi/replies'
import { change, read } from './channel-api'
import type { ListedGroup } from './rooms/sub-channel-service'

type Id = number | string
type Fields = Record<string, unknown>

interface Group {
  firstChannelId: Id
  groupId: Id
  groupName: string
  groupType?: number
}

interface NewSubChannel {
  firstChannelId: Id
  name: string
  password?: string
  maxPeopleNum?: number
  groupId?: Id
  permissionList?: unknown[]
  type?: number
  slowSpeedMode?: number
  intro?: string
  top?: number
  /** As YYYY-MM-DD. */
  topExpireTime?: string
  notifyStatus?: number
  /** What kinds of sub-channels add of their own. */
  extra?: { type?: number; roomIds?: unknown; cate2Id?: Id; [field: string]: unknown }
}

export interface BlacklistRecord {
  hashUid: string
  nickname: string
  /** What he was called in the channel. */
  channelNickname?: string
  headUrl?: string
  opUserName?: string
  /** See `BlacklistOperationSource`. */
  createSource?: number
  createHashUid?: string
  /** In seconds since 1970. */
  updateOaTime?: number
  createTime?: number
}

const LIST_LIVE = 6
const LIST_CATE = 7
const WEEK = 7 * 24 * 60 * 60 * 1000
const toDate = (time: number) => new Date(time).toLocaleDateString('sv')

function toSubChannelForm({ extra = {}, ...given }: NewSubChannel): Fields {
  const { roomIds, cate2Id, ...fields } = extra
  const type = extra.type ?? given.type ?? 1
  return {
    intro: '',
    top: 0,
    topExpireTime: toDate(Date.now() + WEEK),
    notifyStatus: 0,
    ...given,
    ...fields,
    type,
    permissionList: JSON.stringify(given.permissionList ?? []),
    ...(type === LIST_LIVE && { roomIds }),
    ...(type === LIST_CATE && { cate2Id }),
  }
}

/** Requests that change a first-level channel, or read what isn't kept in the store. */
export const channelRequests = {
  createNewGroup: ({ groupType, ...group }: Omit<Group, 'groupId'>) =>
    change('group/add', { ...group, groupType: groupType ?? null }, '创建分组'),
  /** As the server has them now. */
  getGroups: (firstChannelId: Id) =>
    read<{ userSecondChannelList?: ListedGroup[] }>('v3/second/secondChannelList', {
      firstChannelId,
      ...askingAnew(true),
    }),
  editGroupName: ({ groupType, ...group }: Group, subChannelIds: number[]) =>
    change(
      'group/edit',
      {
        ...group,
        secondChannelList: JSON.stringify(subChannelIds),
        groupType: groupType ?? null,
      },
      '修改分组',
    ),
  deleteGroup: (group: Group & { secondChannelListReq: string }) =>
    change('group/delete', group, '删除分组'),
  sortGroupsAndSubChannels: (firstChannelId: Id, groupList: unknown[]) =>
    change('group/rank/edit', { firstChannelId, groupList: JSON.stringify(groupList) }, null),
  removeUserFromGroup: (group: {
    firstChannelId: Id
    identityGroupId: Id
    memberList?: unknown[]
  }) =>
    change(
      'identityGroup/member/remove',
      { ...group, memberList: JSON.stringify(group.memberList ?? []) },
      '移出',
    ),
  updateChannelInfo: (channel: {
    firstChannelId: Id
    name?: string
    headUrl?: string
    bannerUrl?: string
    onlineCountSwitch?: number
  }) => change('first/update', channel, '修改'),
  getBlackList: (page: {
    firstChannelId: Id
    current?: number
    size?: number
    nickname?: string
  }) =>
    read<{ records?: BlacklistRecord[]; pages?: number }>('first/blacklist/page', {
      current: 1,
      size: 10,
      nickname: '',
      ...page,
    }),
  userBlackListUpdate: ({
    type,
    ...member
  }: {
    firstChannelId: Id
    type: 'in' | 'out'
    hashUid: string
  }) => change('first/blacklist/set', { ...member, type: type === 'out' ? 0 : 1 }, '操作'),
  setChannelBizExt: (channel: { firstChannelId: Id; defaultSecondChannelId: Id }) =>
    change('first/setBizExt', channel, '设置'),
  /** @offered */
  getFirstChannelGroupUsers: (firstChannelId: Id) =>
    read('identityGroup/firstChannel/member/init', { firstChannelId }),
  getChannelRoomInfo: (channel: { firstChannelId: Id; channelKey: Id }) =>
    read('first/room/info', channel),
  getAllOpenSubChannelList: (firstChannelId: Id) =>
    read('first/openSecondChannelList', { firstChannelId }),
  getRoomIdBySubChannelId: (secondChannelId: Id) =>
    read<string | { channelKey?: Id }>('second/secondaryConfigList', { secondChannelId }),
  getRoomListBySubChannelId: (secondChannelId: Id, page = 1) =>
    userHttp.get(`/gapi/rkc/directory/liveChannel/${secondChannelId}/${page}`, {
      baseURL: getSetting('MAIN_URL'),
      params: { secondChannelId },
      options: patience,
    }),
  /** Categories of live rooms whose name has the text. */
  fetchCateList: (search: { cid1?: Id; c2name: string; defaultFirst?: number }) =>
    userHttp.get('/japi/weblist/api/fuzzyC2Info', {
      baseURL: getSetting('MAIN_URL'),
      params: search,
    }),
  createSubChannel: (subChannel: NewSubChannel) =>
    change('second/config/add', toSubChannelForm(subChannel), null),
}
