import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { plantSeeds } from './seeds/seed'
import { StateFile } from './state-file'

const folder = mkdtempSync(join(tmpdir(), 'state-'))
const file = join(folder, 'state.json')
afterAll(() => rmSync(folder, { recursive: true }))

const seedState = () => plantSeeds().state

const addressesFrom = (port: number) => ({
  main: `http://127.0.0.1:${port}`,
  pc: `http://127.0.0.1:${port + 1}`,
  passport: `http://127.0.0.1:${port + 2}`,
})

test('addresses that clients sent lead to the ports of the present run', () => {
  const state = seedState()
  const old = addressesFrom(4000)
  const [account] = Object.values(state.accounts)
  if (!account) throw new Error('No account')
  account.avatar = [old.main, old.pc, `${old.main}0`].join()
  new StateFile(file, state, old).save()

  const restarted = seedState()
  // The new main port is the old one of the PC host.
  new StateFile(file, restarted, addressesFrom(4001)).load()
  expect(restarted.accounts[account.uid]?.avatar).toBe(
    'http://127.0.0.1:4001,http://127.0.0.1:4002,http://127.0.0.1:40000',
  )
})

test('a table that the file lacks stays as it is', () => {
  const { version, state } = JSON.parse(readFileSync(file, 'utf8'))
  const saved = { ...state, accounts: undefined, groups: {} }
  writeFileSync(file, JSON.stringify({ version, state: saved }))
  const loaded = seedState()
  new StateFile(file, loaded, addressesFrom(4000)).load()
  expect(loaded.accounts).toEqual(seedState().accounts)
  expect(loaded.groups).toEqual({})
})
