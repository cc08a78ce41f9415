import { expect, test } from 'vitest'
import { lin, seedState, xia } from '../seed'
import { closeSession, openSession } from '../sessions'
import { checkSignIn } from './sign-in'

test('an open sign-in goes on without its short token, as long as the device is signed in', () => {
  const state = seedState()
  const { long_token, short_token } = openSession(state, lin)
  const token = `${lin}_${short_token.short_token}`
  const life = { openTopicId: '', data: {} }
  const signIn = { hashId: state.accounts[lin]?.hashUid, token, life }
  const resumed = { ...signIn, resume: { signInId: 'latest', position: 0 } }
  expect(checkSignIn(state, resumed)).toBe('kicked')
  const accepted = checkSignIn(state, signIn)
  if (typeof accepted === 'string') throw new Error(accepted)

  state.chatSignIns[lin] = { id: 'latest', session: accepted.session }
  state.shortTokens = {}
  expect(checkSignIn(state, signIn)).toBe('expired')
  expect(checkSignIn(state, resumed)).toMatchObject({ uid: lin })
  const hashId = state.accounts[xia]?.hashUid
  expect(checkSignIn(state, { ...resumed, hashId })).toBe('expired')
  closeSession(state, long_token)
  expect(checkSignIn(state, resumed)).toBe('expired')
})
