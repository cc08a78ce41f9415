import { mapValues } from 'es-toolkit'
import { from, map, type Observable } from 'rxjs'
import { isPostType } from '#common/channel-kinds'
import { RoleGroupType } from '#common/identity-groups'
import type { ApiEnvelope, RequestOptions } from '#common/webapi/types'
import { LatestLoad } from '../../services/latest-load'
import { Service } from '../../signin/service-base'
import { change, dataOf, read, type Texts } from '../channel-api'
import { type Identities, type IdentityGroupItem, identitiesSlice } from './identities'
import type {
  FansAttributeCondition,
  GroupAddress,
  Id,
  IdentityGroupDetail,
  MemberCandidate,
  NewGroup,
} from './records'

/** Nothing means that there was no answer. */
type Reply<Data = unknown> = Observable<ApiEnvelope<Data> | undefined>

/** What this service may ask of the page's messaging service. */
export interface TimServices {
  /** The notices of one business type, such as that of changed identity groups. */
  getSYSObservable(bizType: number): Observable<unknown>
}

const GROUP = 'identityGroup'
const MEMBERS = 'user/search/identityGroup'

const {
  GROUP_TYPE_OWNER,
  GROUP_TYPE_ADMIN,
  GROUP_TYPE_SUB_ADMIN,
  GROUP_TYPE_NORMAL,
  GROUP_TYPE_BLACK,
  GROUP_TYPE_DIY,
} = RoleGroupType

/**
 * Reads and changes the identity groups of first-level channels. A request leaves when it is called
 * for, whether or not anybody subscribes to the reply.
 */
export class IdentityServices extends Service {
  readonly #listLoad = new LatestLoad()

  getStore(): Identities {
    return this.getState().identityStore
  }

  updateOne<Key extends keyof Identities>(key: Key, value: Identities[Key]): void {
    this.update({ [key]: value })
  }

  update(partial: Partial<Identities>): void {
    this.dispatch(identitiesSlice.actions.updateIdentities(partial))
  }

  updateIdentities(identities: IdentityGroupItem[]): void {
    this.updateOne('identities', identities)
  }

  /** @offered */
  removeOnIdentity(identityGroupId: string): void {
    const { identities } = this.getStore()
    this.updateIdentities(identities.filter((group) => group.identityGroupId !== identityGroupId))
  }

  /** The store keeps the list of the channel that was asked for last. */
  async getGroupAndIdentity(
    firstChannelId: Id,
    refresh?: boolean | number,
  ): Promise<IdentityGroupItem[] | undefined> {
    const isWanted = this.#listLoad.start()
    const params = { firstChannelId, refresh: refresh ? 1 : 0 }
    const groups = await dataOf(read<IdentityGroupItem[]>('v3/identityGroup/manage', params))
    if (!Array.isArray(groups)) return undefined
    if (isWanted()) this.#keep(groups)
    return groups
  }

  /** The administrators' count and colour stay where no entry tells them. */
  #keep(identities: IdentityGroupItem[]): void {
    const administrators = identities.find(({ identityGroupId }) => !identityGroupId)
    const { subChannelAdminCount, subChannelAdminColor } = { ...this.getStore(), ...administrators }
    this.update({ identities, subChannelAdminCount, subChannelAdminColor })
  }

  /** Answers with the id of the new group. */
  createIdentityGroup({
    fansAttributeTypes = [],
    hashUidList = [],
    viewedSecondChannelIdList = [],
    voicedSecondChannelIdList = [],
    ...group
  }: NewGroup): Reply<number> {
    return post(`${GROUP}/add`, {
      ...group,
      fansAttributeTypes,
      hashUidList,
      viewedSecondChannelIdList,
      voicedSecondChannelIdList,
    })
  }

  deleteIdentityGroup(group: GroupAddress): Reply {
    return post(`${GROUP}/delete`, group, '删除身份组')
  }

  getIdentityGroupDetail({
    identityGroupId = '',
    ...group
  }: {
    firstChannelId: Id
    type: RoleGroupType
    identityGroupId?: Id
    refresh?: number
  }): Reply<IdentityGroupDetail> {
    return get<IdentityGroupDetail>(`${GROUP}/manage/detail`, { ...group, identityGroupId }).pipe(
      map(withoutPostSubChannels),
    )
  }

  modifyIdentityGroupBaseInfo(group: GroupAddress & { name: string; color: string }): Reply {
    return post(`${GROUP}/edit/basicInfo`, group)
  }

  modifyIdentityGroupFansAttrs({
    fansAttributeTypes = [],
    ...group
  }: GroupAddress & {
    createType: number
    fansAttributeTypes?: FansAttributeCondition[]
  }): Reply {
    const fields = { ...group, fansAttributeTypes }
    return post(`${GROUP}/edit/diy`, fields, '修改身份组粉丝属性')
  }

  modifyIdentityGroupViewPermissionSubChannels({
    secondChannelIdList: viewedSecondChannelIdList,
    ...group
  }: GroupAddress & { secondChannelIdList: Id[] }): Reply {
    const fields = { ...group, viewedSecondChannelIdList }
    return post(`${GROUP}/edit/view`, fields, '修改身份组可查看的子频道')
  }

  modifyIdentityGroupVoicePermissionSubChannels({
    secondChannelIdList: voicedSecondChannelIdList,
    ...group
  }: GroupAddress & { secondChannelIdList: Id[] }): Reply {
    const fields = { ...group, voicedSecondChannelIdList }
    return post(`${GROUP}/edit/voice`, fields, '修改身份组可发言的子频道')
  }

  searchUserNotInGroup(search: GroupAddress & { nickname: string }): Reply<MemberCandidate[]> {
    return get(`${MEMBERS}/notIn`, search)
  }

  searchUserInGroup(search: GroupAddress & { nickname: string }): Reply<MemberCandidate[]> {
    return get(MEMBERS, search, { debounce: 1000 })
  }

  addUserToGroup({ memberList = [], ...group }: GroupAddress & { memberList?: string[] }): Reply {
    return post(`${GROUP}/member/add`, { ...group, memberList }, '添加用户')
  }

  queryUserListInIdentityGroup({
    size = 10,
    refresh = 0,
    ...page
  }: GroupAddress & { current: number; size?: number; refresh?: number }): Reply<{
    records: MemberCandidate[]
  }> {
    return get(`${MEMBERS}/member/list`, { ...page, size, refresh }, { distinct: true })
  }

  queryUserListNotInIdentityGroup({
    size = 10,
    ...page
  }: GroupAddress & { current: number; size?: number }): Reply<{ records: MemberCandidate[] }> {
    return get(`${MEMBERS}/member/list/notIn`, { ...page, size })
  }

  modifyIdentityTagName(fields: GroupAddress & { tagName?: string; showTagName?: number }): Reply {
    return post(`${GROUP}/setShowTag`, fields, '操作')
  }

  modifyIdentityOnlyManageAt(
    fields: Partial<GroupAddress> & { onlyManageAtStatus: number; secondChannelManage: number },
  ): Reply {
    return post(`${GROUP}/setIdentityOnlyManageAt`, fields, '操作')
  }

  /** @offered */
  checkIdentityGroupRemoveAble(type: RoleGroupType): boolean {
    return type === GROUP_TYPE_DIY
  }

  checkIdentityGroupNameEditAble(type: RoleGroupType): boolean {
    return type === GROUP_TYPE_DIY
  }

  /** @offered */
  checkIdentityGroupIsOwnerType(type: RoleGroupType): boolean {
    return type === GROUP_TYPE_OWNER
  }

  /** @offered */
  checkIdentityGroupIsAdminType(type: RoleGroupType): boolean {
    return type === GROUP_TYPE_ADMIN
  }

  /** @offered */
  checkIdentityGroupIsNormalOrBlackType(type: RoleGroupType): boolean {
    return type === GROUP_TYPE_NORMAL || type === GROUP_TYPE_BLACK
  }

  checkIdentityGroupIsAllAdmin(type: RoleGroupType): boolean {
    return [GROUP_TYPE_OWNER, GROUP_TYPE_ADMIN, GROUP_TYPE_SUB_ADMIN].some((one) => one === type)
  }
}

const get = <Data>(path: string, params: object, options?: RequestOptions): Reply<Data> =>
  from(read<Data>(path, toFields(params), { options }))

/** Where `texts` are given, the user is told what came of it. */
const post = <Data>(path: string, fields: object, texts: Texts | null = null): Reply<Data> =>
  from(change<Data>(path, toFields(fields), texts))

/** Lists travel as JSON text. */
const toFields = (fields: object) =>
  mapValues(fields as Record<string, unknown>, (value) =>
    Array.isArray(value) ? JSON.stringify(value) : value,
  )

/** Nobody is appointed to look after posts. */
function withoutPostSubChannels(reply: ApiEnvelope<IdentityGroupDetail> | undefined) {
  const data = reply?.data
  if (reply?.error !== 0 || !data?.groupVoList) return reply
  const groupVoList = data.groupVoList.map((group) => ({
    ...group,
    itemVoList: group.itemVoList.filter(({ type }) => !isPostType(type)),
  }))
  return { ...reply, data: { ...data, groupVoList } }
}
