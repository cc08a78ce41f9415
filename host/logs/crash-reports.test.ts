/*
 * Runs crash reports from the caught error to the finished event, and once over HTTP to a local
 * server. Most tests go through report, which collects the events that the reporter hands to keep;
 * the last one reads the request that the service would get.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { expect, test, vi } from 'vitest'
import { createCrashReports } from './crash-reports'
import { SentryBizError } from './page-errors'

// Importing crash-reports already builds the application's own reporter, which reads
// app.isPackaged, so the mock has to exist before that import runs. Vitest moves it to the top.
vi.mock('electron', () => ({ app: { isPackaged: true } }))

const build = { environment: 'dev', release: 'client@1', serviceAddress: '' }

/**
 * keep is called within captureException, so the list is complete on return. With the default rate
 * of 1 no error is dropped, since Math.random() stays below 1.
 */
function report(error: unknown, sampleRate = 1) {
  const kept: string[] = []
  createCrashReports({ ...build, sampleRate, keep: (event) => kept.push(event) }).captureException(
    error,
  )
  return kept.map((event) => JSON.parse(event))
}

test('a report tells what failed but nothing of the request', () => {
  // Every value that must not get out is the word "private", so one search at the end covers them
  // all.
  const transport = Object.assign(
    new Error('GET https://a.example/room?uid=private&x=private 500'),
    {
      code: 'ERR_BAD_RESPONSE',
      config: { headers: { ver: 'private' }, data: 'private' },
      request: { _header: 'private' },
      response: { data: 'private' },
      jwt_token: 'private',
    },
  )
  // The cause comes first in the event: the transport error is value 0 and the TypeError value 1.
  const [event] = report(new TypeError('No room', { cause: transport }))
  expect(event).toMatchObject({ environment: 'dev', release: 'client@1' })
  expect(event.exception.values).toMatchObject([
    { type: 'Error', value: 'GET https://a.example/room?uid=***&x=*** 500' },
    { type: 'TypeError', value: 'No room' },
  ])
  // Frames run from the outermost call inwards, so the last one is where the error was made.
  expect(event.exception.values[1].stacktrace.frames.at(-1)).toMatchObject({
    filename: expect.stringContaining('crash-reports.test'),
    lineno: expect.any(Number),
  })
  // Extra fields are taken from the reported error itself and not from its causes, hence a report
  // of transport alone.
  expect(report(transport)[0].extra.code).toBe('ERR_BAD_RESPONSE')
  // The same data arrives as an error's own fields, nested in a plain record, and as text in
  // exceptionDetail.
  for (const error of [transport, { transport: { ...transport } }, new SentryBizError(transport)]) {
    expect(JSON.stringify(report(error))).not.toContain('private')
  }
})

test('an error of a page carries what the page sent', () => {
  const values = { errorType: '连麦失败', error: 'IM未连接成功' }
  const [event] = report(new SentryBizError(values))
  expect(event.exception.values).toMatchObject([
    { type: 'SentryBizError', value: '渲染进程错误上报' },
  ])
  expect(event.extra.exceptionDetail).toBe(JSON.stringify(values))
  // JSON.stringify gives undefined for undefined, and the detail falls back to an empty text.
  expect(new SentryBizError().exceptionDetail).toBe('')
})

test('errors outside the sample are dropped, and one that cannot be read does no harm', () => {
  expect(report(new Error('unlucky'), 0)).toEqual([])
  const hostile = {
    get field() {
      throw new Error('not now')
    },
  }
  // The getter throws while the event is being built, so keep is never reached and
  // captureException swallows the error.
  expect(report(hostile)).toEqual([])
})

test('the service gets the event at its own address', async () => {
  // Port 0 lets the system pick a free one.
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  const key = '0123456789abcdef0123456789abcdef'
  const serviceAddress = `http://${key}@127.0.0.1:${port}/reports/42`
  createCrashReports({ ...build, serviceAddress, sampleRate: 1 }).captureException('lost')

  // captureException doesn't wait for the sending. The listener is still in time, as nothing is
  // awaited in between.
  const [request, response] = await once(server, 'request')
  const lines = (await text(request)).trimEnd().split('\n')
  response.end()
  server.close()
  expect(request.url).toBe('/reports/api/42/envelope/')
  expect(request.headers['x-sentry-auth']).toContain(`sentry_key=${key}`)
  expect(lines.map((line) => JSON.parse(line))).toMatchObject([
    { event_id: expect.stringMatching(/^[0-9a-f]{32}$/) },
    { type: 'event' },
    { exception: { values: [{ value: 'lost' }] } },
  ])
})
