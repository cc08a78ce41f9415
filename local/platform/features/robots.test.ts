import { expect, test } from 'vitest'
import { ownPlatform } from '../own-platform'
import { lin, visitor, ye } from '../seeds/people'
import { signedInClient } from '../web-api-client'

const PATH = '/japi/channel/pc/v3/robot/channel/command'
const CHANNEL = { firstChannelId: 6100001 }
const QUESTIONS = { secondChannelId: 7100012 }
const HALL = { secondChannelId: 7100002 }
const OFFICE = { secondChannelId: 7100006 }

const platform = ownPlatform()

interface Robot {
  hashUid: string
  nickname: string
  cmdList: { id: number; key: string; name: string; type: number }[]
}

async function as(uid: number) {
  const { http } = await signedInClient(platform.addresses, uid)
  return <Data>(path: string, params: object) => http.get<Data>(path, { params })
}

test('robots show their commands to whoever may view their room, and nowhere else', async () => {
  const get = await as(ye)
  const { data } = await get<Robot[]>(`${PATH}/queryBatch`, QUESTIONS)
  const [witch, guide] = data ?? []
  expect(witch?.cmdList.map(({ name }) => name)).toEqual(['掷骰', '帮助'])
  expect(guide?.cmdList).toContainEqual(witch?.cmdList[1])
  expect(await get(`${PATH}/queryBatch`, HALL)).toMatchObject({ error: 0, data: [] })
  expect(await get(`${PATH}/queryBatch`, OFFICE)).toMatchObject({ error: 403 })

  const hashUid = guide?.hashUid
  expect((await get(`${PATH}/query`, { ...QUESTIONS, hashUid })).data).toEqual(guide)
  expect(await get(`${PATH}/query`, { ...HALL, hashUid })).toMatchObject({ error: 400 })

  const detail = (cmdId?: number, room = QUESTIONS) =>
    get(`${PATH}/detail`, { ...CHANNEL, ...room, cmdId, robotHashUid: hashUid, source: 2 })
  const [help, ...special] = guide?.cmdList ?? []
  expect(await detail(help?.id)).toMatchObject({ error: 400 })
  expect(await detail(special[0]?.id, HALL)).toMatchObject({ error: 400 })
  const pages = await Promise.all(special.map(({ id }) => detail(id)))
  const { main } = platform.addresses
  expect(pages.map(({ data }) => data)).toMatchObject([
    { urlInfo: { webUrl: expect.stringContaining(main), openMode: 1 } },
    { urlInfo: { webUrl: expect.stringContaining(main), openMode: 2 } },
    { urlInfo: { webUrl: expect.stringContaining('//localhost:'), openMode: 1 } },
  ])
})

test('a robot is a member of his rooms, in a group that nobody else gets into', async () => {
  const get = await as(lin)
  const listed = async (room: object) => {
    const path = '/japi/channel/pc/user/search/v2/secondChannel/at'
    const params = { ...CHANNEL, ...room, offset: 0, size: 99 }
    const { data } = await get<{ records: { nickname: string }[] }>(path, params)
    return data?.records.filter(({ nickname }) => nickname === '规则通')
  }
  expect(await listed(QUESTIONS)).toMatchObject([{ userType: 1, robotId: 502 }])
  expect(await listed(HALL)).toEqual([])

  const [{ hashUid: hashId = '' } = {}] =
    (await get<Robot[]>(`${PATH}/queryBatch`, QUESTIONS)).data ?? []
  const card = await get('/japi/channel/pc/v3/user/card', { ...CHANNEL, ...QUESTIONS, hashId })
  expect(card.data).toMatchObject({
    userType: 1,
    robotId: 501,
    robotCmdGroupList: [{ cmdList: [{ cmd: '掷骰', cmdType: 0 }, { cmd: '帮助' }] }],
    userIdentityGroupList: [{ identityGroupName: '机器人' }],
  })
  const [{ identityGroupId = '' } = {}] = (
    card.data as { userIdentityGroupList: { identityGroupId: string }[] }
  ).userIdentityGroupList
  const { http } = await signedInClient(platform.addresses, lin)
  const memberList = JSON.stringify([hashId])
  const form = { ...CHANNEL, identityGroupId, memberList }
  expect(await http.post('/japi/channel/pc/identityGroup/member/add', form)).toMatchObject({
    error: 400,
  })
  expect(await (await as(visitor))(`${PATH}/queryBatch`, OFFICE)).toMatchObject({ error: 10125 })
})
