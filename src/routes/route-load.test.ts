import { beforeAll, expect, test, vi } from 'vitest'
import type { RedirectError } from '../services/route-errors'
import { createStore } from '../start/create-store'
import { pageHasStarted } from '../store/started-page'
import { makeLoader, type RouteSteps, toRefusal } from './route-load'

beforeAll(() => {
  createStore()
  pageHasStarted()
})

function load(path: string, steps: RouteSteps) {
  const request = new Request(`http://page${path}`)
  return makeLoader(steps)({ request, params: {} } as never)
}

const refusal = (load: Promise<unknown>) =>
  load.then(
    () => undefined,
    (error: RedirectError) => [error.message, error.payload.redirectTo],
  )

test.each([
  ['a text leads there', '/channel/discover', '/here', '/last', '/channel/discover'],
  ['no verdict leads back', undefined, '/here', '/last', '/last'],
  ['the empty text stays', '', '/here', '/last', undefined],
  ['there is no way back on the first load', false, '/here', '', undefined],
  ['nobody is led to where he is', false, '/here', '/here', undefined],
])('%s', (_name, verdict, path, last, target) => {
  const { message, payload } = toRefusal(verdict, path, last)
  expect(payload.redirectTo).toBe(target)
  expect(message).toBe(target ? '跳转中...' : '暂无权限')
})

test('a refused route leads back to the last one that was shown', async () => {
  await load('/first?source=2', { routeGurad: () => 1 }).loaded
  expect(await refusal(load('/closed', { routeGurad: () => null }).loaded)).toEqual([
    '跳转中...',
    '/first',
  ])
})

test('only the newest load does anything', async () => {
  let pass = (_verdict: boolean) => {}
  const verdict = new Promise<boolean>((resolve) => {
    pass = resolve
  })
  const steps = { beforeRouteEnter: vi.fn(), afterRouteEnter: vi.fn() }
  const slow = load('/slow', { routeGurad: () => verdict, ...steps })
  const fast = load('/fast', { afterRouteEnter: steps.afterRouteEnter })
  await fast.loaded
  pass(false)
  expect(await slow.loaded).toBe(true)
  slow.afterRouteEnter()
  expect(steps.beforeRouteEnter).not.toHaveBeenCalled()
  expect(steps.afterRouteEnter).not.toHaveBeenCalled()
  fast.afterRouteEnter()
  expect(steps.afterRouteEnter).toHaveBeenCalledOnce()
})
