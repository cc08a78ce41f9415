import { afterEach, expect, test, vi } from 'vitest'
import { textToBytes } from '#common/voice/signalling/codec'
import { LogNameCode, ReportErrorCode } from '#common/voice/signalling/schema.js'
import { LogReporterApi } from './log-reporter'
import { RpcClient } from './signalling/rpc-client'

const config = { app_id: 11, biz_type: 11, session_id: 0, room_id: 5, user_id: 7 }
const clients: RpcClient[] = []

function newClient() {
  const reports = { report_link_log: vi.fn(), report_error_code: vi.fn() }
  const client = Object.assign(new RpcClient(), reports)
  clients.push(client)
  return client
}

afterEach(() => {
  for (const client of clients.splice(0)) LogReporterApi.stop(client)
})

test('Reports tell of the visit that they belong to', () => {
  LogReporterApi.report_log('too early')
  const client = newClient()
  LogReporterApi.init(client, config)
  LogReporterApi.set_session_id(99)
  LogReporterApi.report_log(', joined', LogNameCode.L_CODE_JOIN)
  expect(client.report_link_log.mock.calls).toEqual([
    [
      {
        log: expect.objectContaining({
          platform: 5,
          session_id: 99,
          rid: 5,
          uid: 7,
          log_name_code: 1,
          level: 1,
          log_info: '[web sdk signal][user_id : 7, room_id : 5], joined',
        }),
      },
    ],
  ])
  expect(config.session_id).toBe(0)

  const base_info = { tracer_id: textToBytes('t'), client_info: { streamserver_id: 3 } }
  const code = ReportErrorCode.ET_SDK_SCHEDULE_FAIL
  LogReporterApi.report_error_code(base_info, code, '')
  LogReporterApi.report_error_code(base_info, code, 'sdk_schedule_fail')
  expect(client.report_error_code.mock.calls).toEqual([
    [
      expect.objectContaining({
        session_id: 99,
        event: 7,
        streamserver_id: 3,
        trace_id: textToBytes('t'),
        error_code: 90034,
        error_msg: textToBytes('sdk_schedule_fail'),
      }),
    ],
  ])
})

test('Who leaves makes way for the next visit, and ends only his own reports', () => {
  const [first, second] = [newClient(), newClient()]
  const toldBy = (client: typeof first) => client.report_link_log.mock.calls.length
  LogReporterApi.init(first, config)
  LogReporterApi.init(second, config)
  LogReporterApi.report_log('')
  expect([toldBy(first), toldBy(second)]).toEqual([1, 0])
  first.set_read_close()
  LogReporterApi.init(second, config)
  LogReporterApi.stop(first)
  LogReporterApi.report_log('')
  expect([toldBy(first), toldBy(second)]).toEqual([1, 1])
})
