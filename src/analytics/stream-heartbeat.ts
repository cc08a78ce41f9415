import { isNotNil } from 'es-toolkit'
import { customAlphabet } from 'nanoid'
import { getSetting } from '../services/settings'
import { readCookie } from '../store/cookie'

type Fields = Record<string, unknown>

interface BaseData {
  did?: number | string
  uid?: number | string
  /** Client type, version and platform. */
  ct?: string
  ver?: number | string
  pt?: number | string
  /** The room, its category and the page's address. */
  rid?: number | string
  tid?: number | string
  refer?: string
  project_id?: number | string
  s_num?: number | string
  r_type?: number
  /** 1 is production. */
  env?: number
  mcid2?: number | string
  ext?: Fields
}

interface StreamData {
  type?: number
  surl?: string
  quality?: number
  st?: number | string
  vt?: number | string
  sc?: unknown
  fp?: unknown
  show_id?: unknown
}

interface Beat {
  /** Start, meanwhile or end. */
  ps: 1 | 2 | 5
  /** How long the user has watched, in milliseconds. */
  wt?: number
}

const INTERVAL = 60_000
const TIME_DIGITS = 13
const drawId = customAlphabet('0123456789abcdefghijklmnopqrstuvwxyz', 6)

interface FormPost {
  url: string
  data: string | Record<string, string>
  type?: 'text' | 'json'
}

export function post({ url, data, type = 'json' }: FormPost) {
  const controller = new AbortController()
  const reply = fetch(url, {
    method: 'POST',
    headers: { 'content-type': 'application/x-www-form-urlencoded' },
    body: new URLSearchParams(data).toString(),
    signal: controller.signal,
  }).then((response) => {
    if (!response.ok) throw new Error(`Request failed with status code ${response.status}`)
    return type === 'text' ? response.text() : response.json()
  })
  return Object.assign(reply, {
    abort: () => controller.abort(new Error('request abort by user.')),
  })
}

/** Tells how long a user watches a stream, in beats. */
export function createSendPot() {
  let base: BaseData = {}
  let stream: StreamData = {}
  let nextVt: StreamData['vt']
  let pid: string | 0 = 0
  let interval = INTERVAL
  let startedAt = 0
  let lastBeatAt = 0
  let timer: ReturnType<typeof setInterval> | undefined
  /** Counts starts and ends: a late reply belongs to an earlier watch. */
  let watch = 0
  const isProduction = () => (base.env ?? 1) === 1
  const marks: { vid?: string; vpid?: string; ctime?: number; lt: number } = { lt: 1 }

  const pot = {
    initBasePotData(given: BaseData) {
      base = { ...given, ext: { ...given.ext } }
    },
    updateConfig(given: BaseData) {
      pot.initBasePotData({ ...base, ...given })
    },
    freashStreamDate(given: StreamData) {
      stream = { ...given, ...(nextVt !== undefined && { vt: nextVt }) }
      nextVt = undefined
      if (marks.vid) {
        marks.vpid = `${String(pid).slice(0, -TIME_DIGITS)}${Date.now()}-${marks.vid}`
      }
    },
    creatPid() {
      pid = `${base.ct ?? ''}-${drawId()}${Date.now()}`
    },
    getpid: () => pid,

    async sendps1() {
      startedAt = Date.now()
      const own = ++watch
      const reply = await pot
        .sendPot({ ps: 1 })
        .then(JSON.parse)
        .catch(() => undefined)
      if (own !== watch) return
      const wanted = Number(reply?.error === 0 && reply.data?.interval)
      if (wanted > 0) interval = wanted
      pot.starTimePs2()
    },
    sendps2() {
      lastBeatAt = Date.now()
      const uid = readCookie(`${isProduction() ? 'vrx_' : 'zvv_'}uid`)
      // Pages without this cookie say nothing of their user.
      if (!uid || Number(uid) === Number(base.uid ?? 0)) {
        pot.sendPot({ ps: 2 }).catch(() => {})
        return
      }
      pot.sendps5()
      base.uid = uid
      pot.creatPid()
      pot.sendps1()
    },
    sendps5(clearPid = true) {
      watch++
      clearInterval(timer)
      if (startedAt) pot.sendPot({ ps: 5, wt: Date.now() - startedAt }).catch(() => {})
      startedAt = 0
      lastBeatAt = 0
      interval = INTERVAL
      if (clearPid) pid = 0
    },
    sendPot({ ps, wt }: Beat): Promise<string> {
      const beat = {
        i: base.uid || 0,
        d: base.did || 0,
        ct: base.ct || 0,
        ver: base.ver || 0,
        r: base.rid || 0,
        t: base.tid || 0,
        hc: interval,
        m: stream.st || 0,
        st: stream.type || 0,
        ps,
        pt: base.pt || 0,
        sst: '',
        surl: stream.surl || '',
        p: pid,
        re: base.refer || '',
        wt,
        lt: marks.lt || 0,
        q: stream.quality || 0,
        e: extensionOf(ps),
        ot: Date.now(),
      }
      const url = getSetting(isProduction() ? 'HEARTBEAT_URL' : 'HEARTBEAT_TEST_URL')
      return post({ url, data: { v: '1.5', m: JSON.stringify([beat]) }, type: 'text' })
    },
    starTimePs2() {
      clearInterval(timer)
      timer = setInterval(pot.sendps2, interval)
    },

    setvpid(vpid: string) {
      marks.vpid = vpid
    },
    setvid(vid: string) {
      marks.vid = vid
    },
    setctime(ctime: number) {
      marks.ctime = ctime
    },
    setlt(lt: number) {
      marks.lt = lt
    },
    /** Also for the stream that comes next. */
    setvt(vt: StreamData['vt']) {
      stream.vt = vt
      nextVt = vt
    },
    dispose() {
      watch++
      clearInterval(timer)
    },
  }

  function extensionOf(ps: Beat['ps']): Fields {
    const isEnd = ps === 5
    const { r_type, ext, project_id, s_num, mcid2 } = base
    const { vt, sc, fp, show_id } = stream
    const set = { sc, fp, vpid: marks.vpid, vid: marks.vid, show_id, conf_id: project_id, s_num }
    return {
      ...ext,
      ...(isNotNil(r_type) && { r_type }),
      ...(isNotNil(vt) && { vt }),
      ...Object.fromEntries(Object.entries(set).filter(([, value]) => value)),
      ...(isEnd && { ltime: lastBeatAt ? Date.now() - lastBeatAt : null }),
      ...(isEnd && marks.ctime && { ctime: marks.ctime }),
      ...(Number(mcid2) && { mcid2: Number(mcid2) }),
    }
  }
  return pot
}

/**
 * The heartbeat of one preview.
 * @offered
 */
export function baseStreamDot(base: BaseData) {
  const pot = createSendPot()
  pot.initBasePotData(base)
  const end = () => pot.sendps5()
  const { sendps1, dispose, getpid, setlt, setvt, setvid, setvpid, setctime } = pot
  return {
    ...{ sendps1, dispose, getpid, setlt, setvt, setvid, setvpid, setctime },
    updateBasePotData: pot.updateConfig,
    onReady(stream: StreamData) {
      pot.creatPid()
      pot.freashStreamDate(stream)
      pot.sendps1()
    },
    onComplete: end,
    onError: end,
    onstop: end,
    sendps5: () => pot.sendps5(false),
  }
}
