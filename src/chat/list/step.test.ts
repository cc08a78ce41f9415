import { expect, test } from 'vitest'
import {
  type ChatListMessage,
  type IMRecord,
  toChatListMessage,
} from '../../messages/chat-list-message'
import { emptyRoom, type Load, type Room, reachesEnd, reachesStart, ScrollStatus } from './room'
import { type RoomEvent, step } from './step'

const text = (sequence: number, record: IMRecord = {}) =>
  toChatListMessage({
    ID: `id-${sequence}`,
    sequence,
    time: 1000 + sequence,
    from: 'lin',
    type: 'TIMTextElem',
    payload: { text: `${sequence}` },
    ...record,
  })

const texts = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, place) => text(first + place))

const play = (room: Room, ...events: RoomEvent[]) => events.reduce(step, room)
const live = (first: number, last: number): RoomEvent => ({
  type: 'live',
  messages: texts(first, last),
})
const flush: RoomEvent = { type: 'flush' }
const readingAt = (sequence: number): RoomEvent => ({
  type: 'reader',
  place: { first: `id-${sequence}`, last: `id-${sequence + 5}`, isAtBottom: false },
})

/** A room that shows these messages, the newest ones. */
function roomWith(first: number, last: number, since = 0): Room {
  const asked = play(emptyRoom(), { type: 'latest', isAsked: true, since })
  const load = asked.loads.latest?.id ?? 0
  return step(asked, { type: 'page', load, messages: texts(first, last) })
}

const sequences = ({ rows }: Room) => rows.map(({ sequence }) => sequence)

test('ten messages at once join the list in two steps, a thousand in one', () => {
  const ten = play(roomWith(1, 5), live(6, 15), flush)
  expect(sequences(ten).at(-1)).toBe(11)
  expect(sequences(step(ten, flush)).at(-1)).toBe(15)
  const thousand = play(roomWith(1, 5), live(6, 1005), flush)
  expect([sequences(thousand)[0], sequences(thousand).at(-1)]).toEqual([906, 1005])
})

test.each([
  [90, 95, true],
  [95, 95, false],
])(
  'with %i messages above, a reader further up finds the newest of them at %i',
  (count, last, isEnd) => {
    const room = play(roomWith(1, count), readingAt(10), live(count + 1, count + 5), flush)
    expect({ last: sequences(room).at(-1), unread: room.unread, isEnd: reachesEnd(room) }).toEqual({
      last,
      unread: 5,
      isEnd,
    })
  },
)

test('what nobody can see hides no history, and no list of it grows without end', () => {
  const lengthWith = (unseen: number, fields: Partial<ChatListMessage>) => {
    const page = (last: number) =>
      texts(last - 19, last).map((message) =>
        message.sequence > 2000 - unseen ? { ...message, ...fields } : message,
      )
    let room = step(emptyRoom(), { type: 'latest', isAsked: true })
    let load: Load | undefined = room.loads.latest
    while (load) {
      const messages = page(load.kind === 'older' ? load.sequence : 2000)
      room = play(room, { type: 'page', load: load.id, messages }, { type: 'older' })
      load = room.loads.older
    }
    return room.rows.length
  }
  const unknown = { type: 'TIMCustomElem', payload: { data: '' } }
  expect([200, 1500].map((unseen) => lengthWith(unseen, unknown))).toEqual([300, 500])
  // Without a row they can't be scrolled past either.
  expect(lengthWith(1500, { payload: undefined })).toBe(102)
})

test('a newest page that begins among messages without a row joins the list', () => {
  const messages = texts(1, 215).map((message) =>
    message.sequence > 60 && message.sequence <= 200 ? { ...message, payload: undefined } : message,
  )
  const asked = step(emptyRoom(), { type: 'latest', isAsked: true })
  const room = play(
    asked,
    { type: 'page', load: asked.loads.latest?.id ?? 0, messages },
    readingAt(10),
    { type: 'latest', isAsked: false },
  )
  const page = { load: room.loads.latest?.id ?? 0, messages: messages.slice(-20) }
  expect(sequences(step(room, { type: 'page', ...page })).at(-1)).toBe(215)
})

test('messages that were missed below one without a row do not stay away', () => {
  const asked = step(emptyRoom(), { type: 'latest', isAsked: true })
  const messages = [...texts(12, 30), { ...text(31), payload: undefined }]
  const room = play(
    asked,
    { type: 'page', load: asked.loads.latest?.id ?? 0, messages },
    { type: 'own', message: { ...text(60, { ID: 'draft' }), successID: 'id-60' } },
    { type: 'latest', isAsked: false },
  )
  const page = { load: room.loads.latest?.id ?? 0, messages: texts(41, 60) }
  expect(sequences(step(room, { type: 'page', ...page }))[0]).toBe(41)
})

test('a room whose first page fails shows what came live, and goes on asking', () => {
  const asked = play(emptyRoom(), { type: 'latest', isAsked: true }, live(30, 31))
  expect(sequences(step(asked, flush))).toEqual([])
  const load = asked.loads.latest?.id ?? 0
  const unanswered = step(asked, { type: 'failed', load })
  expect(unanswered.toast).toBeUndefined()
  const failed = step(unanswered, flush)
  expect(sequences(failed)).toEqual([30, 31])
  expect(reachesStart(failed)).toBe(false)
  const room = step(failed, { type: 'page', load, messages: texts(12, 31) })
  expect(sequences(room)).toEqual(sequences(roomWith(12, 31)))
})

test('a late first page stands alone where it ends long before the message that the user sent', () => {
  const asked = step(emptyRoom(), { type: 'latest', isAsked: true })
  const load = asked.loads.latest?.id ?? 0
  const sent = { ...text(60, { ID: 'draft' }), successID: 'id-60' }
  const alone = play(asked, { type: 'failed', load }, { type: 'own', message: sent })
  expect(sequences(alone)).toEqual([60])
  const room = step(alone, { type: 'page', load, messages: texts(12, 31) })
  expect(sequences(room)).toEqual(sequences(roomWith(12, 31)))
  const next = { type: 'page', load: room.loads.latest?.id ?? 0, messages: texts(41, 60) } as const
  expect(sequences(step(room, next))).toEqual(sequences(roomWith(41, 60)))
})

test('what the user has sent stays above what he still sends, and joins what others sent', () => {
  const draft = (ID: string): RoomEvent => ({
    type: 'own',
    message: text(0, { ID, status: 'unSend' }),
  })
  const drafted = play(roomWith(1, 2), draft('one'), draft('two'))
  const ids = ({ rows }: Room) => rows.map(({ ID }) => ID)
  const sent = step(drafted, { type: 'own', message: text(3, { ID: 'one' }) })
  expect(ids(sent)).toEqual(['id-1', 'id-2', 'one', 'two'])
  const between = play(sent, live(4, 4), flush, { type: 'own', message: text(5, { ID: 'two' }) })
  expect(ids(between)).toEqual(['id-1', 'id-2', 'one', 'id-4', 'two'])
})

test('an answer to an older message stands below the newest one, once that can be had', () => {
  const jump = step(roomWith(111, 130), { type: 'jump', sequence: 96 })
  const load = jump.loads.jump?.id ?? 0
  const draft = text(0, { ID: 'draft', status: 'unSend' })
  const asked = play(
    jump,
    { type: 'page', load, messages: texts(81, 110) },
    { type: 'own', message: draft },
  )
  const latest = asked.loads.latest?.id ?? 0
  const failed = step(asked, { type: 'failed', load: latest })
  expect(failed.toast).toBe('网络异常，请稍后再试')
  expect(step(failed, { type: 'failed', load: latest }).toast).toBeUndefined()
  const room = step(failed, { type: 'page', load: latest, messages: texts(111, 130) })
  expect(room.rows.at(-1)?.ID).toBe('draft')
})

test('what the user writes before the first page has come stands at the end', () => {
  const loadOf = ({ loads }: Room, kind: keyof Room['loads']) => loads[kind]?.id ?? 0
  const asked = step(emptyRoom(), { type: 'latest', isAsked: true })
  const jump = play(
    asked,
    { type: 'failed', load: loadOf(asked, 'latest') },
    { type: 'own', message: text(0, { ID: 'draft', status: 'fail' }) },
    { type: 'jump', sequence: 5 },
  )
  const away = play(
    jump,
    { type: 'page', load: loadOf(jump, 'jump'), messages: texts(1, 19) },
    { type: 'newer' },
  )
  const page = { type: 'page', load: loadOf(away, 'newer'), messages: [] } as const
  expect(step(away, page).rows.at(-1)?.ID).toBe('draft')
})

test('what the user sends while a jump keeps the first page away stands there once', () => {
  const asked = step(emptyRoom(), { type: 'latest', isAsked: true })
  const loadOf = ({ loads }: Room, kind: 'latest' | 'jump') => loads[kind]?.id ?? 0
  const draft = text(0, { ID: 'draft', status: 'unSend' })
  const room = play(
    asked,
    { type: 'failed', load: loadOf(asked, 'latest') },
    live(5, 5),
    { type: 'own', message: draft },
    { type: 'jump', sequence: 99 },
    { type: 'own', message: { ...text(6, { ID: 'draft' }), successID: 'id-6' } },
  )
  const back = step(room, { type: 'page', load: loadOf(room, 'jump'), messages: [] })
  const page = { type: 'page', load: loadOf(back, 'latest'), messages: texts(1, 6) } as const
  expect(sequences(step(back, page))).toEqual(sequences(roomWith(1, 6)))
})

test('what the user sends while a jump keeps the first page away is the end, whoever is heard later', () => {
  const asked = step(emptyRoom(), { type: 'latest', isAsked: true })
  const jump = play(
    asked,
    { type: 'jump', sequence: 30 },
    { type: 'own', message: { ...text(60, { ID: 'draft' }), successID: 'id-60' } },
  )
  const load = jump.loads.jump?.id ?? 0
  const away = play(jump, { type: 'page', load, messages: texts(16, 45) }, live(59, 59))
  const newer = step(away, { type: 'newer' })
  const page = { load: newer.loads.newer?.id ?? 0, messages: texts(46, 59) }
  expect(reachesEnd(step(newer, { type: 'page', ...page }))).toBe(false)
})

test('a voice room shows nothing from before its user came', () => {
  const room = roomWith(1, 20, 1015)
  expect(sequences(room)[0]).toBe(15)
  expect(reachesStart(room)).toBe(true)
  const silent = roomWith(1, 20, 2000)
  expect([sequences(silent), reachesStart(silent), reachesEnd(silent)]).toEqual([[], true, true])
  expect(sequences(play(silent, live(21, 21), flush))).toEqual([21])
})

test('a jump leads to shown messages at once and to no revoked one', () => {
  const revoked: RoomEvent = { type: 'change', kind: 'revoke', update: { sequence: 7 } }
  const room = step(roomWith(1, 20), revoked)
  expect(step(room, { type: 'jump', sequence: 6 }).scrollStatus).toBe(ScrollStatus.TO_TARGET)
  const refused = step(room, { type: 'jump', sequence: 7 })
  expect(refused.toast).toBe('该消息已被撤回')
  expect(sequences(refused)).toEqual(sequences(room))
})

test('what changes a message can change the header below it, and keeps its id', () => {
  const headers = (room: Room) => room.rows.map(({ hasUserInfo }) => hasUserInfo)
  const room = roomWith(1, 3)
  expect(headers(room)).toEqual([true, false, false])
  const change = (kind: '' | 'revoke' | 'foldEnable', update: object) =>
    step(room, { type: 'change', kind, update })
  expect(headers(change('revoke', { ID: 'id-2' }))).toEqual([true, false, true])
  expect(headers(change('foldEnable', { ID: 'id-2', foldEnable: true }))).toEqual([
    true,
    true,
    true,
  ])
  const edited = change('', { ...text(2, { payload: { text: '新' } }), ID: 'other' }).rows[1]
  expect([edited?.ID, edited?.payload?.text]).toEqual(['id-2', '新'])
})

test('a message gets a header once it no longer stands below one of its sender', () => {
  const headersOf = (messages: ReturnType<typeof texts>, since?: number) => {
    const left = step(roomWith(1, 3), { type: 'enter' })
    const asked = step(left, { type: 'latest', isAsked: true, ...(since && { since }) })
    const load = asked.loads.latest?.id ?? 0
    return step(asked, { type: 'page', load, messages }).rows.map(({ hasUserInfo }) => hasUserInfo)
  }
  expect(headersOf(texts(1, 3))).toEqual([true, false, false])
  expect(headersOf([text(1), text(2, { isRevoked: true }), text(3)])).toEqual([true, false, true])
  // A voice room shows nothing from before this moment.
  expect(headersOf(texts(1, 3), 1002)).toEqual([true, false])
})

test('what a jump kept from being looked up is found at the end of the list', () => {
  const missed = step(roomWith(31, 50), { type: 'latest', isAsked: false })
  const jump = step(missed, { type: 'jump', sequence: 5 })
  const load = jump.loads.jump?.id ?? 0
  const away = play(jump, { type: 'page', load, messages: texts(1, 50) }, { type: 'newer' })
  const newer = away.loads.newer?.id ?? 0
  expect(sequences(step(away, { type: 'page', load: newer, messages: texts(51, 52) })).at(-1)).toBe(
    52,
  )
})

test('a reaction notice keeps who reacted himself and drops what nobody chose any more', () => {
  const react = (emojiList: { declareEmoticonId: number; isMine?: boolean; count: number }[]) =>
    ({ type: 'change', kind: 'emoji', update: { sequence: 1, emojiList } }) as const
  const room = play(
    roomWith(1, 2),
    react([
      { declareEmoticonId: 5, isMine: true, count: 1 },
      { declareEmoticonId: 6, count: 1 },
    ]),
    react([{ declareEmoticonId: 5, count: 2 }]),
  )
  expect(room.rows[0]?.emojiList).toEqual([{ declareEmoticonId: 5, isMine: true, count: 2 }])
})

test("the server's lottery card takes the place of the draft", () => {
  const card = {
    type: 'TIMCustomElem',
    payload: { data: '{"bizType":1301,"data":{"lotteryId":9}}' },
  }
  const draft = text(0, { ...card, ID: 'draft', status: 'unSend' })
  const drafted = step(roomWith(1, 2), { type: 'own', message: draft })
  expect(drafted.rows.map(({ ID }) => ID)).toEqual(['id-1', 'id-2', 'draft'])
  const room = play(drafted, { type: 'live', messages: [text(3, card)] }, flush)
  expect(room.rows.map(({ ID }) => ID)).toEqual(['id-1', 'id-2', 'id-3'])
  const again = play(room, { type: 'live', messages: [text(4, card)] }, flush)
  expect(again).toMatchObject({ unread: 0, loads: {} })
  expect(sequences(again)).toEqual([1, 2, 4])
})

test("a link's card waits for its message, also for the user's own", () => {
  const told: RoomEvent = {
    type: 'change',
    kind: 'card',
    update: { sequence: 6, card: { data: [{ bizType: 10009 }] } },
  }
  const own = text(0, { ID: 'draft', status: 'unSend' })
  const sent = { ...text(6, { ID: 'draft' }), successID: 'id-6' }
  const room = play(roomWith(1, 5), { type: 'own', message: own }, told)
  const answered = play(room, { type: 'own', message: sent })
  const heard = play(roomWith(1, 5), told, live(6, 6), flush)
  for (const { rows, changes } of [answered, heard]) {
    expect(rows.at(-1)).toMatchObject({
      sequence: 6,
      cloudCustomData: expect.stringContaining('10009'),
    })
    expect(changes).toEqual([])
  }
})

test("a robot's messages get headers of their own as soon as he is known", () => {
  const headers = ({ rows }: Room) => rows.map(({ hasUserInfo }) => hasUserInfo)
  const room = roomWith(1, 3)
  expect(headers(room)).toEqual([true, false, false])
  const known = step(room, { type: 'headers', rules: { robots: ['lin'] } })
  expect(headers(known)).toEqual([true, true, true])
})

test('empty texts hide no history', () => {
  const asked = step(emptyRoom(), { type: 'latest', isAsked: true })
  const load = asked.loads.latest?.id ?? 0
  const messages = texts(101, 250).map((message) => ({ ...message, payload: { text: '' } }))
  const room = play(asked, { type: 'page', load, messages }, { type: 'older' })
  expect(room.loads.older).toBeDefined()
})
