import { defaultLogger } from '../log/page-log'
import { zvsub2 } from './stream-dots'

type Fields = Record<string, unknown>

export interface PcDot extends Fields {
  ac?: string
  action_code?: string
  event_id?: number
  type?: number
  ext?: Fields
}

/** Their page views also tell what the user's processor can do. */
const PAGE_VIEWS: unknown[] = ['200500J01001', '200500J02001', '200500J03001', '200500J04002']
const PAGE_VIEW = 2

/** Sends an action of this client, with who did it and in which version. */
export async function pczvsub(dot: PcDot): Promise<void> {
  if (!dot.ac && !dot.action_code) return
  const { did, uid } = await api.getLoginInfo()
  const { config, version } = hostChannel.environment
  const ext: Fields = {
    _pin_ver: version,
    _ct_type: config.DOT_CLIENT_TYPE,
    ...dot.ext,
  }
  if (PAGE_VIEWS.includes(dot.action_code) && dot.event_id === PAGE_VIEW) {
    const [architecture = ''] = await api.getOsArch()
    ext._cpu_bit = ['arm64', 'x64', 'ppc64'].includes(architecture) ? '64' : '32'
  }
  const record = {
    event_id: 1,
    type: 1,
    ...dot,
    ext,
    d: String(did ?? ''),
    i: Number(uid) || 0,
  }
  defaultLogger.info('pczvsub ==>', JSON.stringify(record))
  zvsub2(record)
}
