import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { control } from '../control-client'
import { type RunningPlatform, startPlatform } from '../platform'
import { admin, lin, visitor, xia, ye } from '../seeds/people'
import { signedInClient } from '../web-api-client'

const firstChannelId = 6100001
const HALL = 7100002
const BLACK_ROOM = 7100021
const WALKS = 6100002
const PATH = '/japi/channel/pc'

const dataDir = mkdtempSync(join(tmpdir(), 'members-'))
let platform: RunningPlatform
let orders: ReturnType<typeof control>

async function start() {
  platform = await startPlatform({ dataDir })
  orders = control(platform.addresses.main)
}
beforeAll(start)
afterEach(() => orders.reset())
afterAll(async () => {
  await platform.close()
  rmSync(dataDir, { recursive: true })
})

/** What the platform answers this user. */
async function as(uid: number) {
  const { http } = await signedInClient(platform.addresses, uid)
  return {
    // biome-ignore lint/suspicious/noExplicitAny: tests look at what they expect.
    get: (path: string, fields: object = {}) => http.get<any>(PATH + path, { params: fields }),
    // biome-ignore lint/suspicious/noExplicitAny: as above.
    post: (path: string, fields: object) => http.post<any>(PATH + path, fields),
  }
}
type Client = Awaited<ReturnType<typeof as>>

const hashOf = async (uid: number) => (await orders.account(uid)).hashUid

/** What the user may do with the member, by the menu and by the requests themselves. */
async function offered(client: Client, uid: number): Promise<string[]> {
  const card = await client.get('/v3/user/card', { firstChannelId, hashId: await hashOf(uid) })
  return card.data.userRightMenuList.map((point: string) => point.split('.').at(-1))
}

test.each([
  ['the owner', lin, admin, true],
  ['the owner', lin, lin, false],
  ['an administrator', admin, ye, true],
  ['an administrator', admin, lin, false],
  ['a member', ye, xia, false],
])('%s looks after those who stand below him', async (_name, uid, member, mayManage) => {
  const client = await as(uid)
  const manager = ['forbid', 'addIdentify', 'removeChannel']
  expect(await offered(client, member)).toEqual(['at', 'mail', ...(mayManage ? manager : [])])
  const place = { firstChannelId, hashUid: await hashOf(member) }
  const groups = (await client.get('/v3/identityGroup/manage', { firstChannelId })).data
  const { identityGroupId } = groups.find(({ name }: { name: string }) => name === '小黑屋')
  const answers = [
    await client.post('/identityGroup/member/ban', { ...place, reason: 6, timePeriod: 60 }),
    await client.post('/identityGroup/member/ban/remove', place),
    await client.post('/identityGroup/member/add', {
      firstChannelId,
      identityGroupId,
      memberList: JSON.stringify([place.hashUid]),
    }),
    await client.post('/first/blacklist/set', { ...place, type: 1 }),
  ]
  expect(answers.map(({ error }) => error)).toEqual(Array(4).fill(mayManage ? 0 : 403))
})

const listGroups = async (client: Client) =>
  (await client.get('/v3/identityGroup/manage', { firstChannelId })).data
const byName = (groups: { name: string; identityGroupId: string }[], name: string) => {
  const { identityGroupId = '' } = groups.find((group) => group.name === name) ?? {}
  return { firstChannelId, identityGroupId }
}

test('anybody can be put into a custom group; standing is for those below', async () => {
  const manager = await as(admin)
  const groups = await listGroups(manager)
  const everybody = await Promise.all([lin, admin, ye].map(hashOf))
  const memberList = JSON.stringify(everybody)
  for (const path of ['add', 'remove']) {
    const change = { ...byName(groups, '带新人'), memberList }
    expect(await manager.post(`/identityGroup/member/${path}`, change)).toMatchObject({ error: 0 })
  }
  const page = { ...byName(groups, '小黑屋'), current: 1, size: 100 }
  const { records } = (await manager.get('/user/search/identityGroup/member/list/notIn', page)).data
  const offered = records.map(({ hashUid }: { hashUid: string }) => hashUid)
  expect(everybody.filter((hashUid) => offered.includes(hashUid))).toEqual([everybody[2]])
  const changeable = (list: { name: string; canEditMember?: boolean }[]) =>
    list.filter(({ canEditMember }) => canEditMember).map(({ name }) => name)
  expect(changeable(groups)).not.toContain('管理员')
  expect(changeable(await listGroups(await as(lin)))).toContain('管理员')
})

test('custom groups are ranked, and members stand under their highest', async () => {
  const owner = await as(lin)
  const [first, second, third] = ['带新人', '周六常客', '裁判组']
  const names = async () =>
    (await listGroups(owner)).slice(3, 6).map(({ name }: { name: string }) => name)
  expect(await names()).toEqual([first, second, third])
  const groups = await listGroups(owner)
  const id = (name = '') => byName(groups, name).identityGroupId || '0'
  const move = (name: string, above: string, below: string, type: number) =>
    owner.post('/identityGroup/edit/index', {
      firstChannelId,
      currentDiyGid: id(name),
      preDiyGid: id(above),
      nextDiyGid: id(below),
      type,
    })
  expect(await move('裁判组', '', '带新人', 1)).toMatchObject({ error: 0 })
  expect(await names()).toEqual([third, first, second])
  // Somebody else has moved it meanwhile.
  expect(await move('裁判组', '带新人', '', 3)).toMatchObject({ error: 400 })
  const { data } = await owner.get('/v3/identityGroup/secondChannel/member/init', {
    secondChannelId: HALL,
  })
  const section = data.channelMemberIdentityGroupVoList.find(
    ({ memberVoList }: { memberVoList: { nickname: string }[] }) =>
      memberVoList.some(({ nickname }) => nickname === '夏天的汽水'),
  )
  expect(section.name).toBe(third)
})

test('a group by fans attribute fills itself', async () => {
  const manager = await as(admin)
  const radio = { firstChannelId: 6200005 }
  const fansAttributeTypes = JSON.stringify([{ fansAttributeType: 4, value: 20 }])
  const { data: identityGroupId } = await manager.post('/identityGroup/add', {
    ...radio,
    name: '老听众',
    type: 2,
    fansAttributeTypes,
    hashUidList: '[]',
    viewedSecondChannelIdList: '[]',
    voicedSecondChannelIdList: '[]',
  })
  const group = (await manager.get('/v3/identityGroup/manage', radio)).data.find(
    (each: { identityGroupId: string }) => each.identityGroupId === String(identityGroupId),
  )
  expect(group).toMatchObject({ count: 8, canEditMember: true })
})

test('a room stays restricted when the only group that saw it is deleted', async () => {
  const owner = await as(lin)
  const group = byName(await listGroups(owner), '带新人')
  const right = { type: 1, identityGroupList: [group.identityGroupId] }
  const permissionList = JSON.stringify([right])
  await owner.post('/second/config/edit', { firstChannelId, secondChannelId: HALL, permissionList })
  await owner.post('/identityGroup/delete', group)
  const { data } = await owner.get('/second/config/info', { firstChannelId, secondChannelId: HALL })
  expect(data.permissionList[0].identityGroupList).toHaveLength(2)
})

test('only who manages mentions a group that is for managers', async () => {
  const [owner, guide, member] = [await as(lin), await as(xia), await as(ye)]
  const group = byName(await listGroups(owner), '裁判组')
  await owner.post('/identityGroup/setIdentityOnlyManageAt', { ...group, onlyManageAtStatus: 1 })
  const found = async (client: Client) => {
    const search = { secondChannelId: HALL, nickname: '裁判', scrollCount: 0, atIdentity: 1 }
    const { records } = (await client.post('/user/search/v2/secondChannel', search)).data
    return records.length
  }
  expect([await found(guide), await found(member)]).toEqual([1, 0])
})

test('a ban leaves its member one room to write in, and ends by itself, even over a restart', async () => {
  const maySpeak = async (secondChannelId: number) => {
    const { data } = await (await as(ye)).get('/v3/second/permission', { secondChannelId })
    return data?.permissionList?.includes('permission.chat.speak')
  }
  const place = { firstChannelId, hashUid: await hashOf(ye) }
  expect(await maySpeak(BLACK_ROOM)).toBeUndefined()
  await (await as(lin)).post('/identityGroup/member/ban', { ...place, reason: 1, timePeriod: 60 })
  expect([await maySpeak(HALL), await maySpeak(BLACK_ROOM)]).toEqual([false, true])

  await platform.close()
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61_000 })
  await start()
  await vi.waitFor(async () => expect(await maySpeak(HALL)).toBe(true))
  vi.useRealTimers()
  expect(await maySpeak(BLACK_ROOM)).toBeUndefined()
})

test('whoever was removed can not join again', async () => {
  const hashUid = await hashOf(ye)
  await (await as(admin)).post('/first/blacklist/set', { firstChannelId, hashUid, type: 1 })
  const join = { firstChannelId, applyType: 1 }
  expect(await (await as(ye)).post('/accessApply/apply/create', join)).toMatchObject({ error: 403 })
})

test('the first answer and the pages after it list every member', async () => {
  const client = await as(xia)
  const { data } = await client.get('/v3/identityGroup/secondChannel/member/init', {
    secondChannelId: 7200001,
  })
  const sections = data.channelMemberIdentityGroupVoList
  const listed = new Set<string>()
  const add = (members: { hashUid: string }[]) => {
    for (const { hashUid } of members) listed.add(hashUid)
  }
  for (const { memberVoList } of sections) add(memberVoList)
  expect(listed.size).toBe(100)

  const { identityGroupId } = sections.find(({ total }: { total: number }) => total > 100)
  for (let current = 1; current <= 15; current++) {
    // A room that is linked in is read from another channel.
    const page = { firstChannelId, identityGroupId, current, size: 20 }
    add((await client.get('/user/search/identityGroup/member/list', page)).data.records)
  }
  expect(listed.size).toBe(300)
  expect((await client.get('/v3/first/basicInfo', { firstChannelId: WALKS })).data).toMatchObject({
    totalFansNum: 300,
  })
})

test('managers decide about applications once', async () => {
  const club = 6200013
  const [manager, applicant] = [await as(admin), await as(lin)]
  const apply = { firstChannelId: club, applyType: 2, verifyMsg: '想来' }
  await applicant.post('/accessApply/apply/create', apply)
  const query = { firstChannelId: club, applyStatus: 1, pageIndex: 1, pageSize: 20 }
  expect(await applicant.get('/accessApply/apply/query', query)).toMatchObject({ error: 403 })
  const { records, total } = (await manager.get('/accessApply/apply/query', query)).data
  expect(total).toBe(46)
  const { applyId, uid } = records[0]
  expect(uid).toBe(lin)
  const decision = { firstChannelId: club, applyId, uid }
  expect(await manager.post('/accessApply/apply/pass', decision)).toMatchObject({ error: 0 })
  const refusal = { ...decision, addToBlacklist: 1 }
  expect(await manager.post('/accessApply/apply/refuse', refusal)).toMatchObject({ error: 400 })
  const { inside } = (await applicant.get('/v3/first/userInfo', { firstChannelId: club })).data
  expect(inside).toBe(1)
})

test('visitors of a channel are offered nothing', async () => {
  expect(await offered(await as(visitor), ye)).toEqual([])
})
