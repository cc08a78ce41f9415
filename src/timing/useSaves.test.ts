import { expect, test } from 'vitest'
import { Saves } from './useSaves'

/** A server that answers when it is told to. */
function start<Value>(value: Value) {
  const answers: ((isAccepted: boolean) => void)[] = []
  const sent: Value[] = []
  const shown: Value[] = []
  const save = (next: Value) => {
    sent.push(next)
    return new Promise<boolean>((resolve) => answers.push(resolve))
  }
  const saves = new Saves(() => ({ value, save, show: (next) => shown.push(next) }))
  const answer = async (isAccepted: boolean) => {
    await expect.poll(() => answers.length).toBeGreaterThan(0)
    answers.shift()?.(isAccepted)
  }
  return { saves, sent, shown, answer }
}

test('each change is made from the last accepted value', async () => {
  const { saves, sent, shown, answer } = start(['a'])
  const added = ['b', 'c', 'd'].map((word) => saves.change((words) => [...words, word]))
  await answer(true)
  expect(await added[0]).toBe(true)
  expect(shown.at(-1)).toEqual(['a', 'b'])
  await answer(false)
  await answer(true)
  expect(await Promise.all(added)).toEqual([true, false, true])
  expect(sent).toEqual([
    ['a', 'b'],
    ['a', 'b', 'c'],
    ['a', 'b', 'd'],
  ])
  expect(shown.at(-1)).toEqual(['a', 'b', 'd'])
})

test('what others have changed is loaded before each change, which fails with that', async () => {
  const saved: string[][] = []
  let others: string[] | undefined = ['a', 'b']
  const saves = new Saves(() => ({
    value: ['a'],
    load: async () => others ?? Promise.reject(new Error('no answer')),
    save: async (words: string[]) => saved.push(words) > 0,
    show: () => {},
  }))
  const add = () => saves.change((words) => [...words, 'c'])
  expect(await add()).toBe(true)
  others = undefined
  expect(await add()).toBe(false)
  expect(saved).toEqual([['a', 'b', 'c']])
})

test.each([
  { answers: [false, false], end: 'off' },
  { answers: [true, false], end: 'on' },
  { answers: [false, true], end: 'off' },
])('a switch clicked twice and answered $answers ends $end', async ({ answers, end }) => {
  const { saves, sent, shown, answer } = start('off')
  const clicks = [saves.set('on'), saves.set('off')]
  expect(shown).toEqual(['on', 'off'])
  for (const isAccepted of answers) await answer(isAccepted)
  await Promise.all(clicks)
  expect(sent).toEqual(['on', 'off'])
  expect(shown.slice(2)).toEqual([end])
  expect(saves.isIdle).toBe(true)
})
