import { readFileSync, rmSync } from 'node:fs'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Notification } from '../testing/electron'
import { getIcon } from './notice-icon'
import { notification } from './notification'

vi.mock('../logs/logger', () => ({ logger: { info() {} } }))
vi.mock('../resources', () => ({ resource: (name: string) => name }))
vi.mock('electron', () => import('../testing/electron'))

const { shown } = Notification

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setImmediate'] })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  shown.length = 0
})

const notify = (title?: string, body?: string, onClick = () => {}) =>
  notification({ group: 'chat', title, body }, onClick)

test.each([
  [undefined, undefined, '新消息', ''],
  ['', 'x'.repeat(35), '', 'x'.repeat(35)],
  ['y'.repeat(20), 'x'.repeat(36), `${'y'.repeat(13)}...`, `${'x'.repeat(32)}...`],
])('the title "%s" and the body "%s" are shown shortened', async (title, body, ...texts) => {
  notify(title, body)
  await vi.advanceTimersByTimeAsync(300)
  expect(shown[0]?.options).toMatchObject({ title: texts[0], body: texts[1], silent: true })
})

test('a newer notice takes the place of the last, which may not even be shown yet', async () => {
  const first = notify('1')
  await vi.advanceTimersByTimeAsync(100)
  const onClick = vi.fn()
  const second = notify('2', '', onClick)
  expect(await first).toBe('dismiss')
  await vi.advanceTimersByTimeAsync(300)
  expect(shown.map(({ options }) => options)).toMatchObject([{ title: '2' }])

  // Some systems tell of the close before the click.
  shown[0]?.emit('close')
  shown[0]?.emit('click')
  await vi.advanceTimersByTimeAsync(0)
  expect(await second).toBe('click')
  expect(onClick).toHaveBeenCalledOnce()
  expect(await notification({ title: 'without a group' }, onClick)).toBe(false)
})

/** The beginning of a picture, with its size. */
function png(width: number, height: number): Buffer {
  const start = Buffer.from('\x89PNG\r\n\x1a\n\0\0\0\rIHDR12345678', 'latin1')
  start.writeUInt32BE(width, 16)
  start.writeUInt32BE(height, 20)
  return start
}

test('only a whole picture is kept, and a slow one is not waited for', async () => {
  const address = `https://pictures.example/${Math.random()}.png`
  const small = png(100, 100)
  const answers = [
    async () => new Response(small, { status: 500 }),
    async () => new Response('<html>'),
    // Drawn, it takes ten gigabytes.
    async () => new Response(png(50_000, 50_000)),
    () => new Promise<Response>((resolve) => setTimeout(() => resolve(new Response(small)), 5000)),
  ]
  vi.stubGlobal('fetch', async () => answers.shift()?.())
  for (let count = 0; count < 3; count++) expect(await getIcon(address)).toBe('icon.png')
  const slow = getIcon(address)
  await vi.advanceTimersByTimeAsync(1000)
  expect(await slow).toBe('icon.png')

  await vi.advanceTimersByTimeAsync(4000)
  const file = await vi.waitFor(async () => {
    const file = await getIcon(address)
    expect(file).toMatch(/[\da-f]{32}\.zvimage$/)
    return file
  })
  expect(readFileSync(file)).toEqual(small)
  rmSync(file)
})
