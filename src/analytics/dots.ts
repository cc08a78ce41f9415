import { pczvsub } from './pczvsub'
import { zvsub2 } from './stream-dots'

export type Ext = Record<string, unknown>

const CLICK = 1
const VIEW = 2
const EXPOSURE = 3

/** Users' actions, each by the code that the dot server knows. They never disturb whoever tells them. */
const dotsOver = (
  send: (record: { action_code: string; event_id: number; type: 1; ext: Ext }) => void,
) => {
  /** For an event that its caller was given. */
  const report = (action_code: string, event_id: number, ext: Ext = {}) =>
    send({ action_code, event_id, type: 1, ext })
  return {
    report,
    click: (code: string, ext?: Ext) => report(code, CLICK, ext),
    view: (code: string, ext?: Ext) => report(code, VIEW, ext),
    expose: (code: string, ext?: Ext) => report(code, EXPOSURE, ext),
  }
}

/** Tells also who did it, and in which version. */
export const dot = dotsOver((record) => void pczvsub(record).catch(() => {}))
export const streamDot = dotsOver(zvsub2)

export const withVersion = (ext: Ext) => ({ _pin_ver: hostChannel.environment.version, ...ext })
