import type { ScheduleResult } from '../../schedule-helper'

/** Signal agents, in the order in which they are tried. */
interface Agents {
  signal_agent_list: string[]
  signal_agent_server_list: number[]
}

/** So many entries without an address make a schedule useless. */
const TOO_MANY = 3

/** Those of the schedule and, after them, the one that is always there. */
export function agentsOf(
  schedule_info: ScheduleResult['schedule_info'],
  lastAgent: { url: string; server_id: number },
): Agents {
  const agents = schedule_info.map(({ signal_agent_info }) => signal_agent_info)
  const usable = agents.filter((agent) => agent?.domain)
  const isUseless = agents.length - usable.length >= TOO_MANY
  const chosen = isUseless ? [] : usable
  return {
    signal_agent_list: [...chosen.map((agent) => agent?.domain ?? ''), lastAgent.url],
    signal_agent_server_list: [
      ...chosen.flatMap((agent) => agent?.server_id || []),
      lastAgent.server_id,
    ],
  }
}

/** A single agent among the first two stands for both, whose lines open side by side. */
export function agentsInUse(servers: number[], opened: number[]): number[] {
  const isOneOfTwo = opened.length === 1 && Number(opened[0]) < 2
  return servers.slice(0, isOneOfTwo ? 2 : opened.length)
}
