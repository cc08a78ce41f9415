import { expect, test } from 'vitest'
import { lin, xia } from '../seeds/people'
import { plantSeeds } from '../seeds/seed'
import { closeSession, openSession } from '../sessions'
import { checkSignIn } from './sign-in'

const secrets = { privateKey: 'key', demoPassword: '', scheduleSecret: '' }

test('an open sign-in goes on without its short token, as long as the device is signed in', () => {
  const { state } = plantSeeds()
  const { long_token, short_token } = openSession(state, lin)
  const token = `${lin}_${short_token.short_token}`
  const signIn = { hashId: state.accounts[lin]?.hashUid, token }
  const resumed = { ...signIn, signInId: 'latest' }
  const check = (value: object) => checkSignIn({ state, secrets }, 'native', value)
  expect(check(resumed)).toBe('kicked')
  const accepted = check(signIn)
  if (typeof accepted === 'string') throw new Error(accepted)

  state.chatSignIns.native[lin] = { id: 'latest', session: accepted.session }
  state.shortTokens = {}
  expect(check(signIn)).toBe('expired')
  expect(check(resumed)).toMatchObject({ uid: lin })
  const hashId = state.accounts[xia]?.hashUid
  expect(check({ ...resumed, hashId })).toBe('expired')
  closeSession(state, long_token)
  expect(check(resumed)).toBe('expired')
})
