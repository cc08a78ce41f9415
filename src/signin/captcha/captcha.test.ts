import { beforeEach, expect, test, vi } from 'vitest'
import { endShowing, thisShowing } from '../../subwindow/showing'
import { solveCaptcha } from './solve-captcha'
import { Verify } from './verify'

const solved = { geetest_challenge: 'c', geetest_validate: 'v', geetest_seccode: 's' }

/** The frame with the vendor's widget: what it was told, and the ways to make it speak. */
const vendor = vi.hoisted(() => {
  const frame = {
    result: undefined as unknown,
    isMissing: false,
    tell: {} as Record<string, () => void>,
    show: vi.fn(),
    destroy: vi.fn(),
    whenBuilt: async () => (frame.isMissing ? undefined : frame),
  }
  return frame
})
vi.mock('./captcha-frame', () => ({
  CaptchaFrame: function CaptchaFrame(_start: object, listeners: Record<string, () => void>) {
    vendor.tell = listeners
    return vendor
  },
}))

const ask = (showing = thisShowing()) =>
  solveCaptcha({ gt: 'g', challenge: 'c', offline: false }, showing)

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  Object.assign(vendor, { isMissing: false, result: { ...solved, password: 'of another' } })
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
  expect(vendor.show).toHaveBeenCalledOnce()
  // Once it is open, the user has all the time in the world.
  await vi.advanceTimersByTimeAsync(60_000)
  act()
  expect(await asked).toEqual(outcome)
  expect(vendor.destroy).toHaveBeenCalled()
})

test('a captcha that does not open in 10 seconds has failed, and is taken away', async () => {
  const asked = ask()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await asked).toBe('failed')
  expect(vendor.destroy).toHaveBeenCalledOnce()
})

test('a captcha for a window that was closed meanwhile never opens', async () => {
  const showing = thisShowing()
  vendor.tell = {}
  endShowing()
  expect(await ask(showing)).toBe('closed')
  expect(vendor.tell).toEqual({})
})

test('a captcha without a widget has failed at once', async () => {
  vendor.isMissing = true
  expect(await ask()).toBe('failed')
})

test.each([
  [{ code_data: { gt_version: 'v3' } }, solved, solved],
  [
    '{"gtVersion":"v4","code_token":"t"}',
    { challenge: 'new' },
    { gtVersion: 'v4', code_token: 't', code_data: { gt_version: 'v4', geetest_challenge: 'new' } },
  ],
  [{ gt_version: 'v2' }, {}, undefined],
])('the platform chooses the captcha: %j', async (data, answer, result) => {
  const success = vi.fn()
  vendor.tell = {}
  const verify = new Verify({ success }, async () => ({ error: '0', data }))
  await verify.init()
  vendor.result = answer
  vendor.tell.success?.()
  if (result) expect(success).toHaveBeenCalledWith(result)
  expect(verify.verify?.getGeeResult()).toEqual(result)
})
