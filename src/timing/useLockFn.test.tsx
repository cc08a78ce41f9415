import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { useLockFn } from './useLockFn'

type Operation = () => Promise<string | undefined>

interface HolderProps {
  fn: Operation
  beforeEach?: () => void
  take: (locked: Operation) => void
}

function Holder({ fn, beforeEach, take }: HolderProps) {
  take(useLockFn(fn, beforeEach))
  return null
}

function lock(fn: Operation, beforeEach?: () => void): Operation {
  const take = vi.fn<HolderProps['take']>()
  renderToString(<Holder fn={fn} beforeEach={beforeEach} take={take} />)
  return () => take.mock.lastCall?.[0]() ?? Promise.reject(new Error('nothing rendered'))
}

test('a call while another is pending is refused', async () => {
  let finish = (_result: string) => {}
  const fn = vi.fn(
    () =>
      new Promise<string>((resolve) => {
        finish = resolve
      }),
  )
  const beforeEach = vi.fn()
  const locked = lock(fn, beforeEach)

  const first = locked()
  await expect(locked()).resolves.toBeUndefined()
  expect(fn).toHaveBeenCalledTimes(1)
  expect(beforeEach).toHaveBeenCalledTimes(2)

  finish('done')
  await expect(first).resolves.toBe('done')
  locked()
  expect(fn).toHaveBeenCalledTimes(2)
})

test('a failure reaches the caller and frees the lock', async () => {
  const fn = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue('sent')
  const locked = lock(fn)
  await expect(locked()).rejects.toThrow('offline')
  await expect(locked()).resolves.toBe('sent')
})
