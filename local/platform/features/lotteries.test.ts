import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import writeSheet from 'write-excel-file/node'
import { type RunningPlatform, startPlatform } from '../platform'
import { lin, xia, ye } from '../seeds/people'
import { signedInClient } from '../web-api-client'

const CORNER = { secondChannelId: 7100015 }
const WITH_CODES = { ...CORNER, lotteryId: 5006 }
const RUNNING = 5008
const LOTTERY = '/japi/channel/pc/channelLottery'
const REFUSED = { error: 400 }
const FORBIDDEN = { error: 403 }

const dataDir = mkdtempSync(join(tmpdir(), 'lotteries-'))
let platform: RunningPlatform

beforeAll(async () => {
  platform = await startPlatform({ dataDir })
})
afterAll(async () => {
  await platform.close()
  rmSync(dataDir, { recursive: true })
})

async function as(uid: number) {
  const { http } = await signedInClient(platform.addresses, uid)
  return {
    get: (route: string, params: object) => http.get(`${LOTTERY}/${route}`, { params }),
    start: (prize: object) => {
      const name = { name: '月卡', prizeType: '2', virtualCodeListStr: '', virtualCodeExcelRid: '' }
      const lotteryTime = Math.floor(Date.now() / 1000) + 600
      const detailJson = JSON.stringify({ prizeList: [{ ...name, ...prize }] })
      const form = { ...CORNER, lotteryDesc: '抽奖', lotteryTime, detailJson }
      return http.post(`${LOTTERY}/initiate`, form)
    },
    async upload(content: string | Buffer, name: string) {
      const file = new File([new Uint8Array(Buffer.from(content))], name)
      const path = '/japi/channel/pc/common/upload/uploadExcel'
      return http.post<{ originalRid: string }>(path, { file }, { dataType: 'form-multipart' })
    },
  }
}

test('a prize with codes needs one for each, typed or in a sheet of its publisher', async () => {
  const [owner, member] = await Promise.all([as(lin), as(ye)])
  const two = { count: 2, autoSend: 1 }
  expect(await member.start({ count: 1, autoSend: 0 })).toMatchObject(FORBIDDEN)
  expect(await owner.start({ count: 0, autoSend: 0 })).toMatchObject(REFUSED)
  expect(await owner.start({ ...two, virtualCodeListStr: 'A' })).toMatchObject(REFUSED)
  expect(await owner.start({ ...two, virtualCodeListStr: 'A\nB' })).toMatchObject({ error: 0 })

  const sheet = await writeSheet(['激活码', 'A', 'B'].map((value) => [{ value }])).toBuffer()
  expect(await owner.upload(sheet, 'codes.xls')).toMatchObject(REFUSED)
  expect(await owner.upload('no sheet', 'codes.xlsx')).toMatchObject(REFUSED)
  for (const codes of [
    await owner.upload(sheet, 'codes.xlsx'),
    await owner.upload('激活码\r\nA,1\r\nB,2\r\n', 'codes.csv'),
  ]) {
    const virtualCodeExcelRid = codes.data?.originalRid
    expect(await owner.start({ ...two, virtualCodeExcelRid })).toMatchObject({ error: 0 })
  }
  const foreign = (await member.upload(sheet, 'codes.xlsx')).data?.originalRid
  expect(await owner.start({ ...two, virtualCodeExcelRid: foreign })).toMatchObject(REFUSED)
})

test('a code is for its winner and its publisher', async () => {
  const [publisher, winner, other] = await Promise.all([as(lin), as(ye), as(xia)])
  const page = { ...WITH_CODES, current: 1, size: 10 }
  const read = async ({ get }: typeof other) =>
    JSON.stringify([await get('info', WITH_CODES), await get('queryLotteryUserPage', page)])
  expect(await read(publisher)).toContain('ZMK7-2QTA')
  expect(await read(winner)).toContain('ZMK7-2QTA')
  expect(await read(other)).not.toContain('ZMK7')
  for (const file of ['downloadLotteryUserList', 'downloadVirtualCodeExcel']) {
    expect(await winner.get(file, { ...WITH_CODES, prizeNo: 1 })).toMatchObject(FORBIDDEN)
  }
})

test('what became due while the platform was off is drawn when it is back', async () => {
  await platform.close()
  const file = join(dataDir, 'state.json')
  const saved = JSON.parse(readFileSync(file, 'utf8'))
  saved.state.lotteries[RUNNING].time = Date.now() - 1
  writeFileSync(file, JSON.stringify(saved))
  platform = await startPlatform({ dataDir })
  const { get } = await as(xia)
  await vi.waitFor(
    async () =>
      expect(await get('info', { ...CORNER, lotteryId: RUNNING })).toMatchObject({
        data: { status: 4, detail: { luckyUserTotal: 1, hit: true } },
      }),
    { timeout: 20_000 },
  )
}, 30_000)
