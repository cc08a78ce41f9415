import type { ApiEnvelope } from '#common/webapi/types'
import { change, read, replyOf } from '../channels/channel-api'
import { CommonServices } from '../channels/common-services'
import { notify } from '../components/ToastHost/notify'
import { LatestLoad } from '../services/latest-load'
import { getSingleInstance } from '../services/service-look-up'
import { Service } from '../signin/service-base'
import { type ListedMember, memberListSlice } from './member-list'
import { postWithToasts } from './member-requests'
import type { Id } from './user-card-info'
import { UserRightMenuService } from './user-right-menu-service'

export interface ListedRoom {
  firstChannelId: number
  secondChannelId: number
  /** 1 beside a voice room. */
  pcAudio: 0 | 1
}

interface Section {
  identityGroupId: Id
  name?: string
  channelNickname?: string
  tagName?: string
  isShowTagName?: boolean
  color?: string
  total?: number
  memberVoList?: ListedMember[]
}

interface Membership {
  firstChannelId: Id
  identityGroupId: Id
  memberList: string[]
}

/** Puts what was loaded into the list. */
type Show = () => void

type MemberList = ReturnType<typeof memberListSlice.getInitialState>

const PAGE_SIZE = 20
/** Fewer members than this in the first answer are all of them. */
const FIRST_MEMBERS = 100
const SEARCH_GROUP = 0

/** What the list still has to load. */
export const MORE = { unknown: 0, some: 1, none: 2 } as const

const { addDataToSubGroup, addDataToSearchList, delDataFromSubGroup, update } =
  memberListSlice.actions

/** Loads the members beside the open room: all in their identity groups, or those of one name. */
export class MemberListServices extends Service {
  readonly #common = getSingleInstance(CommonServices)
  readonly #menu = getSingleInstance(UserRightMenuService)
  readonly #load = new LatestLoad()
  #isWanted = () => false
  #isLoading = false
  /** Its user has been told, and needn't be each time that the list tries again. */
  #hasFailed = false
  #shown: (ListedRoom & { nickname: string }) | undefined
  /** In the order of the list. */
  #groupIds: Id[] = []
  /** The group whose members go on, and its next page. */
  #next: { groupId: Id; current: number } | undefined

  /** Begins anew with what `loadNext` gives. Whatever an earlier list still waits for comes too late. */
  show(room: ListedRoom, nickname = ''): void {
    this.#shown = { ...room, nickname }
    this.#isWanted = this.#load.start()
    this.#isLoading = false
    this.#hasFailed = false
    this.#groupIds = []
    this.#next = undefined
    const empty = { groupList: [], dataSource: {}, searchParams: null, currentChannelType: 0 }
    this.update({ ...empty, loading: true, loadingMoreStatus: MORE.unknown })
  }

  unsubscribe(): void {
    this.#load.end()
    this.#shown = undefined
  }

  /**
   * One load at a time. False where it failed: the next call asks for the same again. Nothing where
   * another list has taken its place.
   */
  async loadNext(): Promise<boolean | undefined> {
    const shown = this.#shown
    if (!shown || this.#isLoading) return undefined
    const isWanted = this.#isWanted
    this.#isLoading = true
    const load = shown.nickname
      ? this.#search(shown, isWanted)
      : this.getStore().currentChannelType
        ? this.#loadPages(shown, isWanted)
        : this.#loadGroups(shown, isWanted)
    const show = await load
    if (!isWanted()) return undefined
    // What is shown may ask for the next page at once.
    this.#isLoading = false
    this.#hasFailed = !show
    show?.()
    if (this.getStore().loading) this.update({ loading: false })
    return show !== undefined
  }

  async #loadGroups(room: ListedRoom, isWanted: () => boolean): Promise<Show | undefined> {
    const { secondChannelId, pcAudio } = room
    const data = await this.#ask<{ channelMemberIdentityGroupVoList?: Section[] }>(
      read('v3/identityGroup/secondChannel/member/init', { secondChannelId, pcAudio }),
      isWanted,
    )
    if (!data) return undefined
    return () => {
      const sections = data.channelMemberIdentityGroupVoList ?? []
      this.#groupIds = sections.map(({ identityGroupId }) => identityGroupId)
      this.#next = whatFollows(sections)
      this.updateUserProp(sections.flatMap(({ memberVoList }) => memberVoList ?? []))
      this.update({
        currentChannelType: 2,
        loadingMoreStatus: this.#next ? MORE.some : MORE.none,
        groupList: sections.map(toHeader),
        dataSource: Object.fromEntries(
          sections
            .filter(({ memberVoList }) => memberVoList?.length)
            .map(({ identityGroupId, memberVoList = [] }) => [identityGroupId, memberVoList]),
        ),
      })
    }
  }

  /** Goes on until there is somebody new, for nothing else would ask for the page after an empty one. */
  async #loadPages(
    { firstChannelId }: ListedRoom,
    isWanted: () => boolean,
  ): Promise<Show | undefined> {
    const listed = new Set(
      Object.values(this.getStore().dataSource).flatMap((members) =>
        members.map(({ hashUid }) => hashUid),
      ),
    )
    while (this.#next) {
      const { groupId, current } = this.#next
      const params = { identityGroupId: groupId, current, size: PAGE_SIZE, firstChannelId }
      const data = await this.#ask<{ records?: ListedMember[] }>(
        read('user/search/identityGroup/member/list', params),
        isWanted,
      )
      if (!data || !isWanted()) return undefined
      const records = data.records ?? []
      this.#next =
        records.length > 0 ? { groupId, current: current + 1 } : this.#groupAfter(groupId)
      const added = records.filter(({ hashUid }) => !listed.has(hashUid))
      if (added.length === 0) continue
      return () => {
        this.updateUserProp(added)
        this.dispatch(addDataToSubGroup({ groupId, data: added }))
      }
    }
    return () => this.update({ loadingMoreStatus: MORE.none })
  }

  #groupAfter(groupId: Id) {
    const next = this.#groupIds[this.#groupIds.indexOf(groupId) + 1]
    return next === undefined ? undefined : { groupId: next, current: 1 }
  }

  async #search(
    { nickname, pcAudio, ...room }: ListedRoom & { nickname: string },
    isWanted: () => boolean,
  ): Promise<Show | undefined> {
    const { scrollId = '', scrollCount = 0 } = this.getStore().searchParams ?? {}
    const isFirst = scrollCount === 0
    const part = { scrollId, scrollCount: scrollCount + 1 }
    const fields = { ...room, nickname, ...part, ...(isFirst && { pcAudio }) }
    const data = await this.#ask<{
      records?: ListedMember[]
      scrollId?: string
      scrollCount?: number
    }>(change('user/search/v2/secondChannel', fields, null), isWanted)
    if (!data) return undefined
    return () => {
      const records = data.records ?? []
      this.updateUserProp(records)
      if (records.length > 0) this.dispatch(addDataToSearchList({ data: records }))
      this.update({
        groupList: [{ groupId: SEARCH_GROUP }],
        searchParams: {
          scrollId: data.scrollId ?? '',
          scrollCount: data.scrollCount ?? scrollCount + 1,
        },
        loadingMoreStatus: records.length > 0 ? MORE.some : MORE.none,
      })
    }
  }

  async #ask<Data>(
    request: Promise<ApiEnvelope<Data> | undefined>,
    isWanted: () => boolean,
  ): Promise<Data | undefined> {
    const reply = await replyOf(request)
    if (reply?.error === 0) return reply.data ?? ({} as Data)
    if (isWanted() && !this.#hasFailed) notify('info', reply?.msg || '请求失败')
    return undefined
  }

  update(changes: Partial<MemberList>): void {
    this.dispatch(update(changes))
  }

  getStore = (): MemberList => this.getState().memberListStore

  /** He is a member no more. */
  forget(hashUid: string): void {
    for (const groupId of Object.keys(this.getStore().dataSource)) {
      this.dispatch(delDataFromSubGroup({ groupId, hashUid }))
    }
  }

  resetMemberListRightMenuInfo(): void {
    if (this.getStore().activeKey) this.update({ activeKey: '' })
    this.#menu.resetRightMenuInfo()
  }

  addToGroup = (membership: Membership): Promise<boolean> =>
    changeGroup('add', membership, '添加成功')

  removeFromGroup = (membership: Membership): Promise<boolean> =>
    changeGroup('remove', membership, '移除成功')

  updateUserProp(members: ListedMember[]): void {
    this.#common.updateUserProp(
      members.map(({ hashUid, uid, nickname = '', channelNickname = '', headUrl = '' }) => ({
        hashUid,
        ...(uid !== undefined && { uid }),
        nick: nickname,
        channelNickname,
        avatar: headUrl,
      })),
    )
  }
}

const changeGroup = (path: string, fields: Membership, success: string) =>
  postWithToasts(
    `identityGroup/member/${path}`,
    { ...fields, memberList: JSON.stringify(fields.memberList) },
    { success },
  )

const toHeader = (section: Section) => ({
  groupId: section.identityGroupId,
  name: section.channelNickname || section.name || '',
  channelNickname: section.channelNickname ?? '',
  tagName: section.tagName ?? '',
  isShowTagName: Boolean(section.isShowTagName),
  color: section.color ?? '',
})

/**
 * Where the pages go on after the first answer. The page that holds the first missing member may also
 * hold some who are listed already.
 */
export function whatFollows(sections: readonly Section[]) {
  const counts = sections.map(({ memberVoList }) => memberVoList?.length ?? 0)
  if (counts.reduce((sum, count) => sum + count, 0) < FIRST_MEMBERS) return undefined
  const last = counts.findLastIndex((count) => count > 0)
  const held = counts[last] ?? 0
  const section = sections[last]
  if (section && held < (section.total ?? 0)) {
    const current = Math.floor(held / PAGE_SIZE) + 1
    return { groupId: section.identityGroupId, current }
  }
  const next = sections[last + 1]
  return next && { groupId: next.identityGroupId, current: 1 }
}
