import { expect, test, vi } from 'vitest'
import { getSetting } from '../services/settings'
import { createStore } from '../start/create-store'
import { http } from '../webapi/http'
import { LinkIdentiyServices } from './link-identiy-services'
import { OffsiteLinkWhiteList } from './offsite-sites'

vi.mock('../webapi/http', () => ({ http: { jsonp: vi.fn(), post: vi.fn() }, userHttp: {} }))
vi.mock('../log/page-log', () => ({ defaultLogger: { info() {} } }))
vi.stubGlobal('api', { logToFile: vi.fn() })

const host = 'a.example'
const plain = { hosts: [host], queryUrlParttern: [] }
const kinds = { video: '/v/', post: '/p/', topic: '/t/', page: '/more/' }
const innerData = {
  channel: { ...plain, urlParttern: ['/chat'] },
  room: { hosts: ['b.example', host], urlParttern: ['/', '/live/'], queryUrlParttern: ['/open'] },
  ...Object.fromEntries(
    Object.entries(kinds).map(([kind, path]) => [kind, { ...plain, urlParttern: [path] }]),
  ),
}

createStore()
const links = new LinkIdentiyServices()
const load = (document: object | Error) => {
  vi.mocked(http.jsonp).mockImplementationOnce(async () => {
    if (document instanceof Error) throw document
    return document as never
  })
  return links.getOffsiteLink()
}
const [site = ''] = OffsiteLinkWhiteList.map(({ domain }) => domain)

await load({ error: 0, data: [], innerData })

test.each([
  [`see https://${host}/live/12?x=1`, { cardType: 1, rid: 12 }],
  [`https://${host}/12`, { cardType: 1, rid: 12 }],
  [`https://${host}/x/open?tid=&rid=7`, { cardType: 1, rid: 7 }],
  [`https://${host}/live/abc`, undefined],
  [`https://${host}/p/5x`, { cardType: 2, postId: '5x' }],
  [`https://${host}/p/x5`, undefined],
  [`https://${host}/v/x5`, { cardType: 3, hashId: 'x5' }],
  [`https://${host}/more/x`, { cardType: 4, url: `https://${host}/more/x` }],
  [`https://${host}/t/6`, { cardType: 6, topicId: '6' }],
  [`https://${host}/t/0`, undefined],
  [`https://${host}/chat#/channel/3/4`, { cardType: 5, fid: '3', sid: '4' }],
  [`https://${host}/chat?fid=3`, { cardType: 5, fid: '3' }],
  [`https://${host}/chat?fid=0`, undefined],
  [`https://${host}/chat`, undefined],
  [`https://${host}/12 https://${host}/13`, undefined],
  [`https://${host}/..12`, undefined],
  [`https://more.${host}/12`, undefined],
])('%s leads to %j', (text, target) => expect(links.checkZervaLink(text)).toEqual(target))

test('a game is only to be had on the main site', () => {
  const query = { actAlias: 'a', linkIdType: 'game' }
  const find = (site: string, fields: Record<string, string>) =>
    links.checkGameDownloadLink(`${site}/x?${new URLSearchParams(fields)}`)
  const site = getSetting('MAIN_URL')
  expect(find(site, query)).toEqual(query)
  expect(find(site, { ...query, linkIdType: 'page' })).toBeUndefined()
  expect(find(`https://${host}`, query)).toBeUndefined()
})

test('a channel is named in the fragment or the query, as the kind of its link says', () => {
  const query = `${host}/?fid=3&sid=4`
  const modes = [0, 1, 2] as const
  const fids = (link: string) => modes.map((mode) => links.getChannelLinkParams(link, mode)?.fid)
  expect(fids(`${query}#/channel/5`)).toEqual(['5', '5', '3'])
  expect(fids(query)).toEqual(['3', undefined, '3'])
  expect(modes.map((mode) => links.getLinkParams(`${host}/9`, mode))).toEqual(['', '9', ''])
})

test.each([
  [{ cardType: 2, postId: '5' }, { 2001: { postId: '5' } }, 'post'],
  [{ cardType: 5, fid: '3' }, { 2004: { fid: '3' } }, 'firstChannel'],
  [{ cardType: 5, fid: '3', sid: '4' }, { 2005: { fid: '3', sid: '4' } }, 'secondChannel'],
] as const)('the server is asked about %j with %j', async (params, param, name) => {
  const [key = ''] = Object.keys(param)
  const post = vi.mocked(http.post)
  post.mockResolvedValueOnce({ error: 0, data: { [key]: [{ name: 'x' }] } } as never)
  const ask = () => links.getIdentifiableLinkDetailsRequest(1, 2, params)
  expect(await ask()).toEqual({ [name]: { name: 'x' } })
  const fields = { firstChannelId: 1, secondChannelId: 2, param: JSON.stringify(param) }
  expect(post.mock.lastCall?.[1]).toEqual(fields)
  post.mockResolvedValueOnce({ error: 0, data: {} } as never)
  expect(await ask()).toBeUndefined()
})

test('sites are known by exactly their host, and the built-in ones without a document', async () => {
  await load({ error: 0, data: [JSON.stringify({ domain: `https://${host}/x` }), '{', 5] })
  expect(links.checkOffsiteLink(`http://${host}/a?b`)).toBe(`http://${host}/a?b`)
  for (const other of [`http://more.${host}`, `http://${host}:8080/`, `http://${site}`, 'http:']) {
    expect(links.checkOffsiteLink(other)).toBe('')
  }
  for (const failure of [{ error: 5, data: [] }, new Error('offline')]) {
    await load(failure)
    expect(links.checkOffsiteLink(`https://${site}/`)).toBe(`https://${site}/`)
    expect(links.getInnerLinkParseRules()).toEqual({})
  }
})
