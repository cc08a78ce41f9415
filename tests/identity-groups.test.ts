import { firstValueFrom, type Observable } from 'rxjs'
import { expect, vi } from 'vitest'
import { RoleGroupType } from '#common/identity-groups'
import { IdentityServices } from '../src/channels/identity-groups/identity-services'
import { getSingleInstance } from '../src/services/service-look-up'
import { createStore } from '../src/start/create-store'
import { connectServices } from './harness/page-services'
import { test } from './harness/test'

const firstChannelId = 6100001
const OWNER = 30010001
const MEMBER = 30010003
const { GROUP_TYPE_SUB_ADMIN, GROUP_TYPE_DIY } = RoleGroupType

const { store } = createStore()
const service = getSingleInstance(IdentityServices)
const held = () => store.getState().identityStore

async function reply<Reply>(stream: Observable<Reply | undefined>): Promise<Reply> {
  const answer = await firstValueFrom(stream)
  if (answer === undefined) throw new Error('No answer')
  return answer
}

test('an owner makes a group, fills it, changes it and deletes it', async ({ platform }) => {
  await connectServices(platform, OWNER)
  const made = await reply(
    service.createIdentityGroup({ firstChannelId, name: '<夜猫>', color: '#123456', type: 1 }),
  )
  const identityGroupId = String(made.data)
  const group = { firstChannelId, identityGroupId }

  const { data: found } = await reply(service.searchUserNotInGroup({ ...group, nickname: '汽水' }))
  expect(found).toMatchObject([{ nickname: '夏天的汽水', matchedQueries: [0, 1] }])
  const memberList = found?.map(({ hashUid }) => hashUid)
  const subChannels = { ...group, secondChannelIdList: [7100002, 7100004] }
  const changes = [
    service.addUserToGroup({ ...group, memberList }),
    service.modifyIdentityGroupBaseInfo({ ...group, name: '夜猫 & 早鸟', color: '#654321' }),
    service.modifyIdentityTagName({ ...group, tagName: '夜猫' }),
    service.modifyIdentityTagName({ ...group, showTagName: 1 }),
    service.modifyIdentityGroupViewPermissionSubChannels(subChannels),
    service.modifyIdentityGroupVoicePermissionSubChannels(subChannels),
    service.modifyIdentityOnlyManageAt({ ...group, onlyManageAtStatus: 1, secondChannelManage: 0 }),
  ]
  for (const { error, msg } of await Promise.all(changes.map((change) => reply(change)))) {
    expect({ error, msg }).toEqual({ error: 0, msg: '' })
  }

  const detail = service.getIdentityGroupDetail({ ...group, type: GROUP_TYPE_DIY, refresh: 1 })
  expect((await reply(detail)).data).toMatchObject({
    name: '夜猫 &amp; 早鸟',
    color: '#654321',
    tagName: '夜猫',
    showTagName: 1,
    onlyManageAtStatus: 1,
    viewedSecondChannelIdList: [7100002, 7100004],
    voicedSecondChannelIdList: [7100002],
    audioSecondChannelIdList: [7100004],
  })
  const [inside, outside, searched] = await Promise.all([
    reply(service.queryUserListInIdentityGroup({ ...group, current: 1 })),
    reply(service.queryUserListNotInIdentityGroup({ ...group, current: 1 })),
    reply(service.searchUserInGroup({ ...group, nickname: '夏天' })),
  ])
  expect(inside.data?.records.map(({ hashUid }) => hashUid)).toEqual(memberList)
  expect(outside.data?.records).toHaveLength(10)
  expect(outside.data?.records.map(({ hashUid }) => hashUid)).not.toContain(memberList?.[0])
  expect(searched.data).toHaveLength(1)

  await service.getGroupAndIdentity(firstChannelId, true)
  expect(held().identities.find((item) => item.identityGroupId === identityGroupId)?.count).toBe(1)
  service.deleteIdentityGroup(group)
  await vi.waitFor(async () => {
    const left = await service.getGroupAndIdentity(firstChannelId, true)
    expect(left?.map((item) => item.identityGroupId)).not.toContain(identityGroupId)
  })
})

test('a group by fans attributes takes conditions and no members', async ({ platform }) => {
  await connectServices(platform, OWNER)
  const { data } = await reply(
    service.createIdentityGroup({ firstChannelId, name: '老粉', type: 2, showTagName: 0 }),
  )
  const group = { firstChannelId, identityGroupId: data ?? 0 }
  const fansAttributeTypes = [{ fansAttributeType: 4, value: 20 }]
  await reply(service.modifyIdentityGroupFansAttrs({ ...group, createType: 2, fansAttributeTypes }))
  const detail = await reply(service.getIdentityGroupDetail({ ...group, type: GROUP_TYPE_DIY }))
  expect(detail.data?.fansAttributeTypes).toEqual(fansAttributeTypes)
  expect((await reply(service.addUserToGroup(group))).error).not.toBe(0)
})

test('the administrators of all sub-channels are one entry, without those of posts', async ({
  platform,
}) => {
  await connectServices(platform, OWNER)
  await service.getGroupAndIdentity(firstChannelId)
  expect(held()).toMatchObject({ subChannelAdminCount: 1, subChannelAdminColor: '#4a8fd9' })
  const type = GROUP_TYPE_SUB_ADMIN
  const posts = await reply(service.getIdentityGroupDetail({ firstChannelId: 6200001, type }))
  const items = posts.data?.groupVoList?.flatMap(({ itemVoList }) => itemVoList)
  expect(items?.map(({ name }) => name)).toEqual(['随便聊聊', '坐下说'])
})

test('the store keeps the list that was asked for last; a failure changes nothing', async ({
  platform,
}) => {
  await connectServices(platform, OWNER)
  const token = await login.getToken()
  let sendFirst = () => {}
  const isDue = new Promise<void>((resolve) => {
    sendFirst = resolve
  })
  vi.spyOn(login, 'getToken').mockImplementationOnce(() => isDue.then(() => token))
  const late = service.getGroupAndIdentity(firstChannelId)
  const newest = await service.getGroupAndIdentity(6100002)
  sendFirst()
  expect(await late).not.toEqual(newest)
  expect(held().identities).toEqual(newest)

  await platform.control.failWithStatus('/japi/channel/pc/v3/identityGroup/manage', 503)
  expect(await service.getGroupAndIdentity(firstChannelId)).toBeUndefined()
  expect(held().identities).toEqual(newest)
})

test('members who manage nothing change nothing', async ({ platform }) => {
  await connectServices(platform, MEMBER)
  const refused = await reply(
    service.createIdentityGroup({ firstChannelId, name: '我的', type: 1 }),
  )
  expect(refused).toMatchObject({ error: 403, msg: '没有管理该频道的权限' })
  const identities = await service.getGroupAndIdentity(firstChannelId)
  expect(identities?.some(({ canEdit, canDel }) => canEdit || canDel)).toBe(false)
})
