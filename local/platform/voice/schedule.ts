import { createHash } from 'node:crypto'
import type { Platform } from '../hosts'

export const SCHEDULE = '/schedule/zvrtc_gate_list'
/** Where clients connect that have no schedule yet, or none of whose agents answers. */
export const DEFAULT_AGENT = '/ws'

/** In the order in which clients try them, each with the signal agent beside it. */
export const streamServers = [
  { id: 9311001, agent: { id: 432011, path: `${DEFAULT_AGENT}/1` } },
  { id: 9311002, agent: { id: 432012, path: `${DEFAULT_AGENT}/2` } },
  { id: 9311003, agent: { id: 432013, path: `${DEFAULT_AGENT}/3` } },
]

export const streamServerIds = streamServers.map(({ id }) => id)
export const agentPaths = [DEFAULT_AGENT, ...streamServers.map(({ agent }) => agent.path)]

const WRONG_SIGNATURE = 15

export interface GateListRequest {
  appid: number
  uid: number
  rid: number
  timestamp: number
  /** The signature. */
  token: string
  count: number
}

/** Which agents and stream servers a client may use; none without the right signature. */
export function listGates(
  { addresses, secrets }: Pick<Platform, 'addresses' | 'secrets'>,
  { appid, uid, rid, timestamp, token, count }: GateListRequest,
) {
  const signed = [appid, uid, rid, timestamp, secrets.scheduleSecret].join('')
  if (createHash('md5').update(signed).digest('hex') !== token) return { result: WRONG_SIGNATURE }
  return {
    result: 0,
    schedule_info: streamServers.slice(0, count).map(({ id, agent }) => ({
      stream_server_info: { server_id: id },
      signal_agent_info: {
        domain: addresses.main.replace(/^http/, 'ws') + agent.path,
        server_id: agent.id,
      },
    })),
    clientip: '127.0.0.1',
  }
}
