/*
 * Lets one client sign in with the account that another client on the computer uses. The main and
 * pc hosts each answer for one kind of client, saying who is signed in and handing out codes; the
 * passport host exchanges a code for a session. `waiting.clientCodes` links the two steps by
 * keeping the uid under its code.
 */
import { randomUUID } from 'node:crypto'
import type { FastifyInstance } from 'fastify'
import * as v from 'valibot'
import { Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature, Platform } from '../hosts'
import { openSession } from '../sessions'
import { anyone } from '../signed-requests'
import type { ClientKind } from '../signin/waiting-sign-ins'
import { pictureAddress } from './pictures'

const Code = v.object({ code: v.string(), biz_type: Id })

const NOT_FOUND = 404
const CODE_EXPIRED = 1002

/**
 * Other clients of the platform on this computer, with whose account this one can sign in. None
 * runs unless a test wants it.
 */
export const runningClients: Feature = {
  main: (host, platform) => answerAs('pcClient', host, platform),
  pc: (host, platform) => answerAs('toolClient', host, platform),

  passport(host, { state, waiting }) {
    host.post('/japi/app/pc/auth/check', ({ body }) => {
      const { code, biz_type } = checkFields(Code, body)
      const uid = waiting.clientCodes.take(code)
      if (uid === undefined) throw new Refusal(CODE_EXPIRED, '登录已过期，请重试')
      return success(openSession(state, uid, biz_type))
    })
  },
}

function answerAs(
  kind: ClientKind,
  host: FastifyInstance,
  { addresses, state, waiting }: Platform,
): void {
  // Looked up on each request, so a client that a test starts later is found. A kind without a
  // client falls back to account 0, and if there is no such account the request is refused.
  const account = () => {
    const found = state.accounts[waiting.clients.get(kind) ?? 0]
    if (!found) throw new Refusal(NOT_FOUND, 'No client runs')
    return found
  }
  host.get('/auth/userInfo', anyone, () => {
    const { nickname, avatar } = account()
    return success({ is_login: true, nickname, icon: pictureAddress(addresses, avatar) })
  })
  host.get('/auth/code', anyone, () => {
    const code = randomUUID()
    // account() throws before `set` is called, so no code is kept when no client runs.
    waiting.clientCodes.set(code, account().uid)
    return success({ is_login: true, code })
  })
}
