import { beforeEach, expect, test, vi } from 'vitest'
import { endShowing, thisShowing } from '../../subwindow/showing'
import { solveCaptcha } from './solve-captcha'
import { Verify } from './verify'

type Callback = (value?: unknown) => void

const solved = { geetest_challenge: 'c', geetest_validate: 'v', geetest_seccode: 's' }
const library = vi.hoisted(() => ({
  prepareCaptcha: vi.fn(),
  loadV3Lib: vi.fn(),
  loadV4Lib: vi.fn(),
}))
vi.mock('./scripts', () => library)

/** The vendor's widget: what it was told, and the ways to make it speak. */
function createWidget() {
  const tell: Record<string, Callback> = {}
  const listener = (event: string) => (callback: Callback) => {
    tell[event] = callback
    return widget
  }
  const widget = {
    appendTo: vi.fn(),
    onReady: listener('ready'),
    onSuccess: listener('success'),
    onError: listener('error'),
    onClose: listener('close'),
    verify: vi.fn(),
    sense: vi.fn(),
    getValidate: () => solved,
    destroy: vi.fn(),
  }
  return { widget, tell }
}

let vendor: ReturnType<typeof createWidget>
const ask = (showing = thisShowing()) =>
  solveCaptcha({ gt: 'g', challenge: 'c', offline: false }, showing)

beforeEach(() => {
  vi.useFakeTimers()
  vendor = createWidget()
  const initialise = (_options: object, whenReady: Callback) => whenReady(vendor.widget)
  for (const load of Object.values(library)) load.mockResolvedValue(initialise)
  vi.stubGlobal('document', {
    createElement: () => ({ remove() {} }),
    body: { append() {} },
  })
  vi.stubGlobal('hostChannel', { environment: { config: {} } })
})

test.each<[string, () => void, unknown]>([
  ['solved', () => vendor.tell.success?.(), solved],
  ['out of order', () => vendor.tell.error?.(), 'failed'],
  ['closed', () => vendor.tell.close?.(), 'closed'],
  ['left with its window', () => endShowing(), 'closed'],
])('a captcha is %s', async (_case, act, outcome) => {
  const asked = ask()
  await vi.advanceTimersByTimeAsync(0)
  vendor.tell.ready?.()
  expect(vendor.widget.verify).toHaveBeenCalledOnce()
  // Once it is open, the user has all the time in the world.
  await vi.advanceTimersByTimeAsync(60_000)
  act()
  expect(await asked).toEqual(outcome)
})

test('a captcha that does not open in 10 seconds has failed, and stays away', async () => {
  let arrive: Callback = () => {}
  library.prepareCaptcha.mockResolvedValue((_options: object, whenReady: Callback) => {
    arrive = whenReady
  })
  const asked = ask()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await asked).toBe('failed')
  arrive(vendor.widget)
  await vi.advanceTimersByTimeAsync(0)
  expect(vendor.widget.destroy).toHaveBeenCalledOnce()
  vendor.tell.ready?.()
  expect(vendor.widget.destroy).toHaveBeenCalledTimes(2)
  expect(vendor.widget.verify).not.toHaveBeenCalled()
})

test('a captcha for a window that was closed meanwhile never opens', async () => {
  const showing = thisShowing()
  endShowing()
  expect(await ask(showing)).toBe('closed')
  await vi.advanceTimersByTimeAsync(0)
  expect(vendor.widget.appendTo).not.toHaveBeenCalled()
})

test('a window without captchas has failed at once', async () => {
  library.prepareCaptcha.mockResolvedValue(undefined)
  expect(await ask()).toBe('failed')
})

test.each([
  [{ code_data: { gt_version: 'v3' } }, solved],
  [
    '{"gtVersion":"v4","code_token":"t"}',
    { gtVersion: 'v4', code_token: 't', code_data: { gt_version: 'v4', geetest_challenge: 'new' } },
  ],
  [{ gt_version: 'v2' }, undefined],
])('the platform chooses the captcha: %j', async (data, result) => {
  const success = vi.fn()
  const verify = new Verify({ success }, async () => ({ error: '0', data }))
  await verify.init()
  vendor.tell.success?.({ challenge: 'new' })
  if (result) expect(success).toHaveBeenCalledWith(result)
  expect(verify.verify?.getGeeResult()).toEqual(result)
})
