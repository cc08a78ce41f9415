import { getSetting } from '../services/settings'
import { cookie, readCookie } from '../store/cookie'
import { DataCenter } from '../store/data-center'
import { type StreamDot, toActionText, toBeaconQuery, toStreamDot } from './dot-record'
import { exchangePreviousAction, visitOf } from './visit'

declare global {
  /** A page that is published by itself says here in which version. */
  var pubVersion: string | undefined
}

type Fields = Record<string, unknown>

/** Actions on advertisements, whose dots name the last of their kind. */
const AD_ACTION_CODES: unknown[] = [
  '160303Z01',
  '160204801',
  '100100103001',
  '100100103002',
  '100100102',
  '18010010L001',
  '18010010L002',
  '13010010E',
  '16010010101H',
  '16010025S',
  '160100N0Y001',
  '160100N0Y006',
]
const LISTED_AD_ACTIONS = 5
/** The type of dots that tell how long the page took to load. */
const PERFORMANCE = 3
const adActions: string[] = []

/** Marks the dots of users who take part in an experiment. */
const dotToken = readParameter('dotToken')

keepForReports()

let fixedFields: Fields | undefined
let sharedExt: Fields = {}

/** Sends what the user did. It never fails towards the caller. */
export function zvsub2(record: Fields): false | undefined {
  if (!isRecord(record)) return false
  attempt(() => {
    const dot = toStreamDot(record)
    track({ ...dot, ext: { ...sharedExt, ...dot.ext } })
  })
}

/** For a record that has the server's own keys. */
zvsub2.webTrack = (dot: StreamDot) => attempt(() => track(dot))
zvsub2.getDefaultFields = (): Fields => fixedFields ?? computeFields()
/** In place of those that are computed for each dot. */
zvsub2.setDefaultFields = (fields: Fields): false | undefined => {
  if (!isRecord(fields)) return false
  fixedFields = fields
}
/** Lies under the `ext` of every record. */
zvsub2.setDefaultExt = (ext: Fields) => {
  sharedExt = ext
}

const isRecord = (value: unknown) => typeof value === 'object' && value !== null

function attempt(task: () => void) {
  try {
    task()
  } catch (error) {
    console.debug('A dot was not sent', error)
  }
}

function track(given: StreamDot) {
  const known: StreamDot = { ...zvsub2.getDefaultFields(), ...given }
  const dot: StreamDot = {
    ...known,
    sid: visitOf(String(known.d)),
    pac: exchangePreviousAction(known),
  }
  if (dot.t === PERFORMANCE || dot.t === 7) whenLoaded(() => sendPerformance(dot))
  else sendBeacons(dot)
}

function computeFields(): Fields {
  return {
    d: readCookie('zv_did') || cookie.get('did') || '',
    i: cookie.get('uid') ?? 0,
    e: 1,
    t: 1,
    ot: Date.now(),
    ver: globalThis.pubVersion || '',
    u: location.pathname,
    ru: URL.parse(document.referrer)?.pathname ?? '',
    cha: readParameter('ditchName') ?? '',
  }
}

function sendPerformance(dot: StreamDot) {
  const [page] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  if (!page) return
  const dur = Math.round(page.loadEventStart || page.domComplete)
  sendBeacons({ ...dot, t: PERFORMANCE, dur, ot: Date.now() })
}

function whenLoaded(task: () => void) {
  if (document.readyState === 'complete') task()
  else window.addEventListener('load', task, { once: true })
}

function sendBeacons(dot: StreamDot) {
  if (AD_ACTION_CODES.includes(dot.ac) && (dot.e === 1 || dot.e === 2)) {
    dot = { ...dot, ext: { ...dot.ext, _ad_pac_list: adActions.slice(-LISTED_AD_ACTIONS) } }
    adActions.push(toActionText(dot))
  }
  sendBeacon(dot)
  // Whoever compares two variants counts these twice.
  if (dot.ext._testid) sendBeacon(dot)
  if (dotToken) sendBeacon({ ...dot, iden: dotToken }, getSetting('ZVSUB_EXPERIMENT_URL'))
}

function sendBeacon(dot: StreamDot, server = getSetting('ZVSUB_URL')) {
  const query = toBeaconQuery({ m: [dot], v: '1.5' })
  const address = `${server}${server.includes('?') ? '&' : '?'}${query}`
  fetch(address, { mode: 'no-cors', keepalive: true }).catch(() => {})
}

/** Action reports tell the last two pages and the experiment. This client's pages have no code. */
function keepForReports() {
  const prefix = getSetting('COOKIE_PRE')
  const { localStorage } = DataCenter
  const codes = localStorage.get(`${prefix}lastPageCode`)
  const lastCodes = ['', ...(Array.isArray(codes) ? codes : [])].slice(0, 2)
  localStorage.set(`${prefix}lastPageCode`, lastCodes, 1000 * 24 * 60 * 60)
  if (dotToken) localStorage.set(`${prefix}dotToken`, dotToken, 600)
}

function readParameter(name: string): string | undefined {
  const parameters = [...new URL(location.href).searchParams]
  return parameters.find(([key]) => key.toLowerCase() === name.toLowerCase())?.[1]
}
