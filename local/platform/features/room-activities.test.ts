/*
 * Asks a running platform over HTTP which activities a person may open in a room, and checks that
 * a page with a token in its address is answered with `no-store`. Each row of the table signs in
 * one person, sends the same four keys and compares the keys that come back as open. Both tests
 * share one `platform`.
 */
import { expect, test } from 'vitest'
import { ownPlatform } from '../own-platform'
import { lin, visitor, ye } from '../seeds/people'
import { signedInClient } from '../web-api-client'

const firstChannelId = 6100001
const HALL = 7100002
const MEETING = 7100003
const MANAGERS_ROOM = 7100006

const platform = ownPlatform()

test.each([
  { uid: lin, room: MEETING, open: ['lottery', 'survey', 'instant_play', 'auction'] },
  { uid: lin, room: HALL, open: ['lottery', 'survey'] },
  { uid: ye, room: MEETING, open: ['instant_play', 'auction'] },
  { uid: visitor, room: MEETING, open: [] },
  { uid: ye, room: MANAGERS_ROOM, open: undefined },
])('$uid is offered $open in $room', async ({ uid, room: secondChannelId, open }) => {
  const { http } = await signedInClient(platform.addresses, uid)
  const params = { firstChannelId, secondChannelId, bizKeys: 'lottery,survey,instant_play,auction' }
  const { data } = await http.get<Record<string, { open: number }> | null>(
    '/japi/channel/pc/chat/pipRightCheck',
    { params },
  )
  // An answer without data stays null here and ends as undefined, so the table can tell it from
  // [], which is an answer with nothing open.
  const offered = data && Object.entries(data).filter(([, check]) => check.open === 1)
  expect(offered?.map(([name]) => name)).toEqual(open)
})

test('the browser may not keep a page that has a token in its address', async () => {
  const page = await fetch(`${platform.addresses.main}/topic/h5/union-sale?token=secret`)
  expect(page.status).toBe(200)
  expect(page.headers.get('Cache-Control')).toBe('no-store')
})
