import { expect, test, vi } from 'vitest'
import { StoreLink } from './store-link'

test('work for the store waits for the page to hand it over, in order', () => {
  const link = new StoreLink()
  const done: string[] = []
  link.whenStoreReady(() => done.push('first'))
  link.whenStoreReady(() => done.push('second'))
  expect(link.getState()).toBeUndefined()
  expect(() => link.dispatch({ type: 'early' })).toThrow('dispatch must be run in whenStoreReady')

  const store = { dispatch: vi.fn((action) => action), getState: () => 'state' }
  const whenStoreReady = vi.fn((callback: () => void) => callback())
  link.register({ store, whenStoreReady })
  link.whenStoreReady(() => done.push('third'))
  expect(done).toEqual(['first', 'second', 'third'])
  expect(whenStoreReady).toHaveBeenCalledWith(expect.any(Function), false)
  expect(link.dispatch({ type: 'late' })).toEqual({ type: 'late' })
  expect(link.getState()).toBe('state')
})
