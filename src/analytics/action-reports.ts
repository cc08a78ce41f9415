import { omit, once } from 'es-toolkit'
import { getSetting } from '../services/settings'
import { cookie } from '../store/cookie'
import { DataCenter } from '../store/data-center'
import { parseJson } from '../text/json'
import { describeClient } from './client-info'

declare global {
  /** Measures how smoothly the page runs, where its publisher adds that. */
  var ZVAPM: { getFPS(): number } | undefined
}

type Fields = Record<string, unknown>

interface ReportOptions {
  /** Where reports go: all of them, those of recommendations, and those of the kernel. */
  url?: string
  url_edge?: string
  url_ucp?: string
  ext?: Fields
  room_id?: number | (() => number)
  page_code?: string
  pro_code?: string
  ct_code?: string
}

const EDGE_ACTION_CODES = new Set([
  'show_recommend_livelist_room',
  'show_recom_video',
  'click_recommend_livelist_room',
  'show_recommend_zvrecom_room',
  'show_recommend_anchorlove_room',
  'click_btop_cleand_room',
  'show_giftbar_activity',
  'show_list_tag_module',
  'click_shield_gift_select',
  'show_title_mgamead',
  'init_page_live',
  'show_taglist_mgamead',
  'show_ad_cps_source',
])

const MOST_KEPT = 40
const ENOUGH_TO_SEND = 20
const FLUSH_INTERVAL = 30_000

const start = Date.now()
const clientInfo = once(() => describeClient(start))
const options: ReportOptions = {}
let batch: Fields[] = []

/** Key on the wire, the name that callers use, and what stands there without their word. */
const ACTION_FIELD_TABLE: readonly [key: string, name: string, standard: () => unknown][] = [
  ['d', 'did', () => cookie.get('did') ?? ''],
  ['i', 'uid', () => cookie.get('uid') ?? 0],
  ['rid', 'rid', () => readRoom() || 0],
  ['u', 'url', () => reduceAddress(location.href)],
  ['ru', 'refer', () => reduceAddress(document.referrer)],
  ['ac', 'action_code', () => ''],
  ['rpc', 'ref_page_code', () => lastPageCode()],
  ['pc', 'page_code', () => options.page_code ?? ''],
  ['pt', 'page_t', () => start],
  ['oct', 'occur_t', () => Date.now()],
  ['dur', 'duration', () => 0],
  ['pro', 'pro_code', () => options.pro_code ?? ''],
  ['ct', 'ct_code', () => options.ct_code ?? 'web'],
  ['e', 'ext', () => ''],
  ['av', 'app_version', () => cookie.get('av') ?? ''],
  ['up', 'startup_id', () => cookie.get('stn') ?? ''],
]

const stored = (name: string) => getSetting('COOKIE_PRE') + name
const read = (name: string) => DataCenter.localStorage.get(stored(name))
const write = (name: string, value: unknown) => DataCenter.localStorage.set(stored(name), value)

const readRoom = () => (typeof options.room_id === 'function' ? options.room_id() : options.room_id)

function lastPageCode(): unknown {
  const codes = read('lastPageCode')
  return (Array.isArray(codes) && codes.at(-1)) || ''
}

/** Only its path tells where the user is, but the pages that show what somebody has looked for. */
export function reduceAddress(address: string): string {
  const url = URL.parse(address)
  if (!url || ![url.href, url.href.replace(/\/$/, '')].includes(address)) return address
  const searches = [
    `${getSetting('VEBO_URL')}/#/search`,
    `${getSetting('MAIN_URL')}/search/`,
    `${getSetting('VIDEO_URL')}/video/search`,
  ]
  return searches.some((search) => address.startsWith(search)) ? address : url.pathname
}

/**
 * Reports what the user did, in a form of its own. It never fails towards its caller.
 * @offered
 */
export function zvsub(
  actionCode = '',
  ext: Fields = {},
  { url, ...extra }: Fields = {},
  subtype = 'normal',
  counttimes = 1,
): void {
  const isEdge = EDGE_ACTION_CODES.has(actionCode)
  const address = String((!isEdge && (url || options.url)) || options.url_edge || '')
  if (!address) {
    console.log('@zvs', 'ZVS_ACTION', actionCode)
    return
  }
  try {
    const report = { action_code: actionCode, ...extra, ext: completeExt(actionCode, ext) }
    take(omit(report as Fields, ['delaytime']), address, subtype, counttimes)
  } catch (error) {
    console.debug('An action was not reported', error)
  }
}

zvsub.setOptions = (given: ReportOptions) => void Object.assign(options, given)

function completeExt(actionCode: string, ext: Fields): Fields {
  const rac = read('refer_action_code') ?? ''
  if (actionCode) write('refer_action_code', actionCode)
  return {
    ...ext,
    ...(actionCode && { rac }),
    ...(actionCode.includes('init') && clientInfo()),
    ...(globalThis.ZVAPM && { fps: globalThis.ZVAPM.getFPS() }),
    ...(globalThis.pubVersion && { ver: globalThis.pubVersion }),
    ...options.ext,
    dv: 2,
  }
}

function take(report: Fields, address: string, subtype: string, counttimes: number) {
  const { kernelFlag, realTime, ...ext } = report.ext as Fields
  if (kernelFlag === true) {
    const plain = { ...report, ext }
    if (!options.url_ucp) return
    if (realTime === true) send([plain], options.url_ucp)
    else keep(plain)
  } else if (subtype === 'normal') {
    send([report], address)
  } else if (subtype === 'addsend') {
    batch.push(report)
    if (batch.length < counttimes) return
    send(batch, address)
    batch = []
  }
}

function send(reports: readonly Fields[], address: string) {
  const records = reports.map((report) =>
    Object.fromEntries(
      ACTION_FIELD_TABLE.map(([key, name, standard]) => [key, report[name] ?? standard()]),
    ),
  )
  post(records, address)
  const iden = read('dotToken')
  if (!iden) return
  const [first, ...others] = records
  post([{ ...first, iden }, ...others], getSetting('ACTION_EXPERIMENT_URL'))
}

function post(records: readonly Fields[], address: string) {
  const body = new FormData()
  body.set('multi', JSON.stringify(records))
  body.set('v', '1.5')
  fetch(address, { method: 'POST', body }).catch((error) => {
    if (/zvdg/i.test(location.href)) throw error
  })
}

/** Reports of the kernel wait for each other, also over the end of the page. */
function keep(report: Fields) {
  const queue = readQueue()
  if (!queue) return
  if (queue.length < MOST_KEPT) queue.push(report)
  write('kpl', encodeURIComponent(JSON.stringify(queue)))
  if (queue.length >= ENOUGH_TO_SEND) flush()
}

/** Nothing where it can't be read, and then it begins anew. */
function readQueue(): Fields[] | undefined {
  const text = read('kpl')
  if (!text) return []
  try {
    const queue = parseJson(decodeURIComponent(String(text)))
    if (Array.isArray(queue)) return queue
  } catch {}
  write('kpl', undefined)
  return undefined
}

let flushTimer = setInterval(flush, FLUSH_INTERVAL)

function flush() {
  clearInterval(flushTimer)
  flushTimer = setInterval(flush, FLUSH_INTERVAL)
  const queue = options.url_ucp ? readQueue() : undefined
  if (!queue?.length || !options.url_ucp) return
  write('kpl', undefined)
  send(queue, options.url_ucp)
}
