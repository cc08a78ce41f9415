import { pczvsub } from './pczvsub'

export type Ext = Record<string, unknown>

const CLICK = 1
const VIEW = 2
const EXPOSURE = 3

/** Dots never disturb whoever sends them. */
function send(action_code: string, event_id: number, ext: Ext = {}): void {
  pczvsub({ action_code, event_id, type: 1, ext }).catch(() => {})
}

/** What a feature tells of its user's actions, each by the code that the dot server knows. */
export const dot = {
  click: (code: string, ext?: Ext) => send(code, CLICK, ext),
  view: (code: string, ext?: Ext) => send(code, VIEW, ext),
  expose: (code: string, ext?: Ext) => send(code, EXPOSURE, ext),
}

export const withVersion = (ext: Ext) => ({ _pin_ver: hostChannel.environment.version, ...ext })
