import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { seedState } from './seed'
import type { Message } from './state'
import { StateFile } from './state-file'

const folder = mkdtempSync(join(tmpdir(), 'state-'))
const file = join(folder, 'state.json')
afterAll(() => rmSync(folder, { recursive: true }))

const addressesFrom = (port: number) => ({
  main: `http://127.0.0.1:${port}`,
  pc: `http://127.0.0.1:${port + 1}`,
  passport: `http://127.0.0.1:${port + 2}`,
})

function messageWith(url: string): Message {
  const elements = [{ type: 'TIMImageElem', content: { url } }]
  return { id: '1', sequence: 1, uid: 1, time: 0, elements, cloudCustomData: '' }
}

test('addresses that clients sent lead to the ports of the present run', () => {
  const state = seedState()
  const old = addressesFrom(4000)
  state.messages[1] = [old.main, old.pc, `${old.main}0`].map((url) => messageWith(`${url}/a.png`))
  new StateFile(file, state, old).save()

  const restarted = seedState()
  // The new main port is the old one of the PC host.
  new StateFile(file, restarted, addressesFrom(4001)).load()
  const urls = restarted.messages[1]?.map(({ elements }) => elements[0]?.content)
  expect(urls).toEqual([
    { url: 'http://127.0.0.1:4001/a.png' },
    { url: 'http://127.0.0.1:4002/a.png' },
    { url: 'http://127.0.0.1:40000/a.png' },
  ])
})

test('a table that the file lacks comes from the seed', () => {
  const { version, addresses, state } = JSON.parse(readFileSync(file, 'utf8'))
  const { accounts, ...older } = state
  writeFileSync(file, JSON.stringify({ version, addresses, state: { ...older, groups: {} } }))
  const loaded = seedState()
  new StateFile(file, loaded, addresses).load()
  expect(loaded.accounts).toEqual(accounts)
  expect(loaded.groups).toEqual({})
})
