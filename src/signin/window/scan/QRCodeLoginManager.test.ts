import { expect, test, vi } from 'vitest'
import type { ApiEnvelope } from '#common/webapi/types'
import { http } from '../../../webapi/http'
import { QRCodeLoginManager, QRScanStatus, type ScanState } from './QRCodeLoginManager'

vi.mock('../../../webapi/http', () => ({ http: { post: vi.fn() } }))
vi.mock('../../../services/settings', () => ({ getSetting: () => 'https://passport.test' }))
vi.stubGlobal('hostChannel', { environment: { config: {} } })
vi.useFakeTimers()

const { 客户端还未扫码: refused, 等待用户扫码: waiting } = QRScanStatus

test.for([
  ['refused before a scan was seen', [waiting, refused, waiting]],
  ['refused before the first poll', [refused, waiting]],
  ['that are all refused at once', [refused]],
] as const)('a code is replaced once among codes %s', async ([, answers]) => {
  let polls = 0
  vi.mocked(http.post).mockImplementation(async (path) => {
    const isNew = path === '/japi/app/scan/code'
    const reply = isNew
      ? { error: 0, data: { code: 'a', url: '/scan', expire: 180 } }
      : { error: answers[polls++] ?? answers.at(-1) }
    return reply as ApiEnvelope
  })
  const tell = vi.fn<(state: ScanState) => void>()
  const manager = new QRCodeLoginManager(tell)
  await manager.refreshCode()
  await vi.advanceTimersByTimeAsync(60_000)
  manager.stopWaitingForLogin()
  expect(tell.mock.calls.filter(([{ step }]) => step === 'waiting')).toHaveLength(2)
})
