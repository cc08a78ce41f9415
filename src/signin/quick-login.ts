import * as v from 'valibot'
import type { SignInData } from '#common/ipc/sign-in'
import type { ApiEnvelope } from '#common/webapi/types'
import { getSetting } from '../services/settings'
import { http } from '../webapi/http'
import { patience } from '../webapi/patience'
import { checkSignInReply } from './sign-in-reply'

export type ClientKind = 'pcClient' | 'toolClient'

/** A client of the platform that runs on this computer, with the account it is signed in with. */
export interface RunningClient extends v.InferOutput<typeof ClientUser> {
  method: ClientKind
  port: number
}

const ClientUser = v.object({
  is_login: v.pipe(v.unknown(), v.transform(Boolean)),
  nickname: v.optional(v.string(), ''),
  icon: v.optional(v.string(), ''),
})

const PORTS = { pcClient: 'PC_AUTH_PORT', toolClient: 'TOOL_AUTH_PORT' } as const
/** Another program may listen on one of the ports and never answer. */
const SEARCH_TIME = 2000

/** Speaks to programs on this computer, which learn neither token nor device. */
const localHttp = http.create()

/** Finds the clients that run on this computer. */
export async function getPCClientUserInfo(): Promise<Partial<Record<ClientKind, RunningClient>>> {
  const [pcClient, toolClient] = await Promise.all([find('pcClient'), find('toolClient')])
  return { ...(pcClient && { pcClient }), ...(toolClient && { toolClient }) }
}

async function find(method: ClientKind): Promise<RunningClient | undefined> {
  const ports = getSetting(PORTS[method]).split(',').map(Number)
  const asked = ports.map(async (port) => {
    const reply = await ask(port, 'userInfo', SEARCH_TIME)
    if (reply.error !== 0) throw new Error(reply.msg)
    return { ...v.parse(ClientUser, reply.data), method, port }
  })
  return Promise.any(asked).catch(() => undefined)
}

/** Asks a running client for a code with which its account can be signed in here. */
export const getCodeFromClient = (_method: ClientKind, port: number) =>
  ask<{ is_login?: boolean; code?: string }>(port, 'code', patience.timeout)

const ask = <Data>(port: number, what: string, timeout?: number) =>
  localHttp.get<Data>(`http://127.0.0.1:${port}/auth/${what}`, { options: { timeout } })

/** Has the passport confirm the code and sign in with it. */
export const clientCodeToLogin = async (code: string): Promise<ApiEnvelope<SignInData>> =>
  checkSignInReply(
    await http.post<SignInData>(
      '/japi/app/pc/auth/check',
      { code, biz_type: hostChannel.environment.config.LOGIN_BIZ_TYPE },
      { baseURL: getSetting('PASSPORT_HOST'), options: patience },
    ),
  )
