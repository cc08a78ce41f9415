import { afterEach, expect, test, vi } from 'vitest'
import { EventDataCenter } from './event-data-center'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('the page’s load reaches everybody, also who asks for it afterwards', async () => {
  vi.useFakeTimers()
  const page = { readyState: 'loading', body: new EventTarget() }
  const window = new EventTarget()
  vi.stubGlobal('document', page)
  vi.stubGlobal('window', window)
  const events = new EventDataCenter()
  const heard: string[] = []

  events.load.subscribe(() => heard.push('early'))
  page.readyState = 'complete'
  events.trigger(window, 'load')
  expect(heard).toEqual([])
  events.load.subscribe(() => heard.push('late'))
  await vi.advanceTimersByTimeAsync(16)
  expect(heard).toEqual(['late', 'early'])

  events.resize.subscribe(() => heard.push('resized'))
  for (let count = 0; count < 3; count++) events.trigger(window, 'resize')
  await vi.advanceTimersByTimeAsync(100)
  expect(heard).toEqual(['late', 'early', 'resized'])
})
