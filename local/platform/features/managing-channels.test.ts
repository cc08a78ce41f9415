import { expect, onTestFinished, test, vi } from 'vitest'
import { ownPlatform } from '../own-platform'
import { admin, lin, visitor, xia, ye } from '../seeds/people'

const HOME = 6100001
const WALKS = 6100002
const RADIO = 6200005
const BOOKS = 6100003
const NOT_ALLOWED = 403

const platform = ownPlatform()
const { as } = platform

test('a manager renames his channel, but only its owner gives it other pictures', async () => {
  const [owner, manager, member] = await Promise.all([as(lin), as(admin), as(ye)])
  const { data } = await owner.get('v3/first/basicInfo', { firstChannelId: HOME })
  const { headUrl, bannerUrl } = data
  const save = { firstChannelId: HOME, name: '周日桌游小屋', headUrl, bannerUrl }
  expect(await member.post('first/update', save)).toMatchObject({ error: NOT_ALLOWED })
  expect(await manager.post('first/update', save)).toMatchObject({ error: 0 })
  const redecorated = { ...save, headUrl: bannerUrl }
  expect(await manager.post('first/update', redecorated)).toMatchObject({ error: NOT_ALLOWED })
  expect(await owner.post('first/update', redecorated)).toMatchObject({ error: 0 })
  const foreign = { ...save, headUrl: 'https://elsewhere.example/picture/x.png' }
  expect(await owner.post('first/update', foreign)).toMatchObject({ error: 400 })
  expect(
    await owner.post('first/update', { ...save, name: '一二三四五六七八九十一二三' }),
  ).toMatchObject({
    error: 400,
  })
  expect((await member.get('v3/first/basicInfo', { firstChannelId: HOME })).data).toMatchObject({
    firstChannelName: '周日桌游小屋',
    headUrl: bannerUrl,
  })
})

test('only managers learn the answer to the question at the door, and fans stay fans', async () => {
  const [manager, stranger, fan] = await Promise.all([as(admin), as(visitor), as(xia)])
  const ask = { firstChannelId: RADIO, applyType: 3, question: '几点开播？', answer: '九点' }
  expect(await stranger.post('accessApply/type/update', ask)).toMatchObject({ error: NOT_ALLOWED })
  expect(await manager.post('accessApply/type/update', { ...ask, answer: '' })).toMatchObject({
    error: 400,
  })
  await manager.post('accessApply/type/update', ask)
  const door = { firstChannelId: RADIO }
  const seen = (await stranger.get('accessApply/type/query', door)).data
  expect(seen.userSide).toEqual({ accessTypeId: 3, question: '几点开播？' })
  expect(seen.managerSide).toBeUndefined()
  expect((await manager.get('accessApply/type/query', door)).data.managerSide).toEqual({
    accessTypeId: 3,
    question: '几点开播？',
    answer: '九点',
  })
  await manager.post('accessApply/type/update', { firstChannelId: RADIO, applyType: 1 })
  const join = { firstChannelId: RADIO, applyType: 1 }
  expect(await stranger.post('accessApply/apply/create', join)).toMatchObject({ error: 20033 })
  expect(await fan.post('accessApply/apply/create', join)).toMatchObject({ error: 0 })
})

test('whoever is shut out keeps his name on the blacklist until he is forgiven', async () => {
  const manager = await as(admin)
  const list = async (search: object = {}) => {
    const page = { firstChannelId: HOME, current: 1, size: 10, nickname: '', ...search }
    return (await manager.get('first/blacklist/page', page)).data
  }
  expect(await list({ current: 5 })).toMatchObject({ total: 45, pages: 5, records: { length: 5 } })
  const { data } = await manager.get('user/search/firstChannel', {
    firstChannelId: HOME,
    nickname: '夏天的汽水',
  })
  const { hashUid } = data[0]
  const member = { firstChannelId: HOME, hashUid }
  expect(await manager.post('first/blacklist/set', { ...member, type: 1 })).toMatchObject({
    error: 0,
  })
  expect(await list({ nickname: '教新手' })).toMatchObject({
    total: 1,
    records: [{ hashUid, channelNickname: '汽水（教新手）', opUserName: '管理员小号' }],
  })
  const join = { firstChannelId: HOME, applyType: 1 }
  const shutOut = await as(xia)
  expect(await shutOut.post('accessApply/apply/create', join)).toMatchObject({ error: NOT_ALLOWED })
  await manager.post('first/blacklist/set', { ...member, type: 0 })
  expect(await list()).toMatchObject({ total: 45 })
  expect(await shutOut.post('accessApply/apply/create', join)).toMatchObject({ error: 0 })
})

test('do-not-disturb silences all rooms, and each has its own switch again afterwards', async () => {
  const member = await as(lin)
  const read = async () => {
    const { data } = await member.get('notify/fetchFirstConfig', { firstChannelId: HOME })
    return data.channelInfos[HOME]
  }
  const before = await read()
  expect(Object.values(before.secondChannelStatusMap)).toContain(1)
  const set = (notifyStatus: number) =>
    member.post('notify/firstSet', { firstChannelId: HOME, notifyType: 1, notifyStatus })
  await set(0)
  const quiet = await read()
  expect(quiet.channelNotifyStatus).toBe(0)
  expect(new Set(Object.values(quiet.secondChannelStatusMap))).toEqual(new Set([0]))
  await set(1)
  expect(await read()).toEqual(before)
})

test('a small channel is dissolved at once, a large one can still be kept', async () => {
  const [owner, other] = await Promise.all([as(lin), as(xia)])
  const apply = (user: typeof owner, firstChannelId: number) =>
    user.post('v3/first/applyCloseChannel', { firstChannelId })
  expect(await apply(other, HOME)).toMatchObject({ error: NOT_ALLOWED })
  const { data } = await apply(owner, HOME)
  expect(data).toMatchObject({ channelCloseStatus: 1 })
  const home = async () => (await owner.get('v3/first/basicInfo', { firstChannelId: HOME })).data
  expect(await home()).toMatchObject(data as object)
  await owner.post('v3/first/cancelCloseChannel', { firstChannelId: HOME })
  expect(await home()).toMatchObject({ channelCloseStatus: 0 })

  expect(await apply(other, BOOKS)).toMatchObject({ data: { channelCloseStatus: 2 } })
  expect(await apply(other, BOOKS)).toMatchObject({ error: expect.any(Number), data: null })
  const { records } = (await other.get('v3/first/list', { current: 1, size: 50 })).data
  expect(records.map(({ id }: { id: number }) => id)).not.toContain(BOOKS)
})

test('a channel that nobody kept goes with its rooms, wherever they were shown', async () => {
  const rooms = async () => {
    const { data } = await (await as(lin)).get('v3/second/secondChannelList', {
      firstChannelId: HOME,
    })
    return JSON.stringify(data)
  }
  expect(await rooms()).toContain('暗房')
  await (await as(xia)).post('v3/first/applyCloseChannel', { firstChannelId: WALKS })
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 8 * 24 * 60 * 60 * 1000 })
  onTestFinished(() => void vi.useRealTimers())
  await vi.waitFor(async () => expect(await rooms()).not.toContain('暗房'), 5000)
  const found = await (await as(lin)).post('discussion/discover/search', {
    page: 1,
    type: 3,
    word: '摄影',
  })
  expect(JSON.stringify(found.data)).not.toContain('城市散步与摄影')
  expect(await (await as(lin)).get('v3/first/basicInfo', { firstChannelId: WALKS })).toMatchObject({
    error: 20007,
  })
})
