/*
 * Runs the IM requests from page to engine: a fake page calls a channel, the real `answerRequests`
 * and `ZVIMPRroxy` handle it, and a scripted engine records what reaches it. A fresh engine and
 * driver for each test keep sign-ins from carrying over. Tests bend single mocks, such as a
 * `Login` that never ends, and check the page's reply, the calls to the engine, or both.
 */
import type { WebContents } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { ImConnectionListener, ImMessage } from '#common/engines/im'
import type { NativeIMMessage } from '#common/engines/im-records'
import { toBytes } from '#common/im/utf8'
import type { HostReply } from '#common/ipc/reply'
import { callHost, FakePage } from '../testing/electron'
import type { BaseWindow } from '../windows/base-window'
import { openWindows } from '../windows/open-windows'
import { answerRequests } from './answer-requests'
import { ZVIMPRroxy } from './engine-driver'
import { writeIntegersAsText } from './json-integers'

vi.mock('electron', () => import('../testing/electron'))
vi.mock('../store/data-folders', () => ({ dataFolder: (...names: string[]) => names.join('/') }))
vi.mock('../logs/logger', () => {
  const logger = { error() {}, info() {}, debug() {} }
  return { logger, createLogger: () => logger }
})
// In the application the bridge does this; it is not loaded here.
writeIntegersAsText()

/**
 * Builds the scripted engine. `listener()` returns the connection listener that `openEngine`
 * added, through which a test plays the engine's events; there is none until the engine is made.
 */
function scriptEngine() {
  let listener: ImConnectionListener | undefined
  const content: Record<string, object[]> = {
    Image: [{ elemType: 3, path: '', imageList: [] }],
    Text: [{ elemType: 1, text: '' }],
  }
  // `UpdateMessage` replaces the record and `ToNormalIMMessage` gives a deep copy, so a snapshot
  // taken earlier does not change with a later update.
  const newMessage = (kind: keyof typeof content) => (): ImMessage => {
    let record = { elemList: content[kind] } as unknown as NativeIMMessage
    return {
      ToNormalIMMessage: () => structuredClone(record),
      UpdateMessage: (changed) => {
        record = changed
      },
    }
  }
  const snapshot = async (message: ImMessage) => ({ msg: message.ToNormalIMMessage() })
  const messages = {
    AddAdvancedMsgListener() {},
    GetHistoryMessageList: vi.fn(async () => []),
    CreateTextMessage: vi.fn(newMessage('Text')),
    CreateTextAtMessage: vi.fn(newMessage('Text')),
    CreateCustomMessageFull: vi.fn(newMessage('Custom')),
    CreateImageMessage: vi.fn(newMessage('Image')),
    PreSendMessage: vi.fn(snapshot),
    SendMessage: vi.fn(snapshot),
    ActiveTopic: vi.fn(async () => {}),
    DeactiveTopic: vi.fn(async () => {}),
  }
  const instance = {
    GetMessageManager: vi.fn((): typeof messages | undefined => messages),
    AddSDKListener: (added: ImConnectionListener) => {
      listener = added
    },
    AddSimpleMsgListener() {},
    AddGroupListener() {},
    Login: vi.fn(async (_userHashId: string) => true),
    Logout: vi.fn(async () => {}),
  }
  const manager = {
    InitSDK: vi.fn(),
    // The same instance each time, so that mocks set by a test still hold for an engine made at
    // the second attempt.
    CreateInstance: () => instance,
    DestroyInstance: vi.fn(),
    UninitSDK: vi.fn(),
  }
  return { manager, instance, messages, listener: () => listener as ImConnectionListener }
}

let engine: ReturnType<typeof scriptEngine>
let im: ZVIMPRroxy
const send = vi.fn()

/**
 * The window's name decides whether `ipcOnInvoke` serves the page; the default is the one it
 * accepts.
 */
function openPage(name = 'mainWindow') {
  const page = new FakePage()
  openWindows.set(page as unknown as WebContents, { name } as BaseWindow)
  return page
}

/** The answer to the main page, with the fields of an error where it was rejected. */
async function request(channel: string, value?: unknown) {
  const reply = (await callHost(openPage(), channel, [value])) as HostReply<{
    type: string
    payload: unknown
  }>
  // Reached when the channel throws outside the wrapped outcome; a "rejected" reply still counts
  // as ok.
  if (!reply.ok) throw new Error(reply.message)
  const { type, payload } = reply.value
  // The wrapper keeps a rejection apart from an error given as a resolved value, as a failed
  // `Login` is.
  return type === 'rejected' ? { rejected: JSON.parse(payload as string) } : payload
}

const user = (userHashId: string, shortToken = 'token') => ({ userHashId, shortToken, userId: 7 })
const create = () => request('IM_CREATE', { SDKAppID: 1000, env: 2 })
const failure = { errorCode: 10107, errorMsg: '禁言', customResult: toBytes('{"a":1}') }

beforeEach(() => {
  // Tests with fake timers do not put the real ones back themselves.
  vi.useRealTimers()
  engine = scriptEngine()
  // Also removes the implementation that the kick-off test gives `send`.
  send.mockReset()
  im = new ZVIMPRroxy({ ZVIMManager: engine.manager } as never, send)
  answerRequests(im)
})

test('a sign-in may follow before the engine was reported as made', async () => {
  // Not awaited, so that the sign-in is asked for while this answer is still open.
  const created = create()
  expect(await request('IM_LOGIN', user('a'))).toBe('succes')
  expect(await created).toBe(true)
  expect(await create()).toBe(true)
  expect(engine.manager.InitSDK).toHaveBeenCalledOnce()
})

test('an engine that could not be made is made with the next sign-in', async () => {
  // Fails the start after the instance exists, so the clean-up has to destroy it. The driver has
  // kept the options, with which the sign-in below makes the engine.
  engine.instance.GetMessageManager.mockReturnValueOnce(undefined)
  expect(await create()).toEqual({ rejected: {} })
  expect(engine.manager.DestroyInstance).toHaveBeenCalledWith(engine.instance)
  expect(engine.manager.UninitSDK).toHaveBeenCalledOnce()
  expect(await request('IM_LOGIN', user('a'))).toBe('succes')
})

test('who is signed in stays so with a new token', async () => {
  const { Login, Logout } = engine.instance
  await create()
  await request('IM_LOGIN', user('a'))
  // Same user, working line: the driver answers by itself, and the new token does not reach
  // `Login`.
  expect(await request('IM_LOGIN', user('a', 'new token'))).toBe('succes')
  expect(Login).toHaveBeenCalledOnce()

  expect(await request('IM_LOGIN', user('b'))).toBe('succes')
  expect(Logout).toHaveBeenCalledOnce()
  expect(Login).toHaveBeenLastCalledWith('b', 'token', '', expect.any(Number))
  // Now b is signed in and has to leave before a. That step lies outside the driver's try, so its
  // failure rejects.
  Logout.mockRejectedValueOnce({ errorCode: 1 })
  expect(await request('IM_LOGIN', user('a'))).toEqual({ rejected: { errorCode: 1 } })
})

test('while the line is down nobody is signed in before it is back', async () => {
  vi.useFakeTimers()
  await create()
  await request('IM_LOGIN', user('a'))
  // Creates `comeback`, so the next sign-in of the same user goes to `Login` again instead of
  // being answered at once.
  engine.listener().OnConnectFailed(1, '')
  engine.instance.Login.mockRejectedValue(failure)
  const early = request('IM_LOGIN', user('a'))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await early).toEqual(failure)

  const late = request('IM_LOGIN', user('a'))
  await vi.advanceTimersByTimeAsync(5000)
  // After 5000 ms, within the limit, so the waiting sign-in succeeds although its `Login` failed.
  engine.listener().OnConnectSuccess()
  expect(await late).toBe('succes')
  expect(engine.instance.Logout).not.toHaveBeenCalled()
})

test('a refused sign-in answers nothing and a failed one its error; both can be repeated', async () => {
  await create()
  // False is a refusal, which the driver answers with undefined. Neither this nor the rejection
  // below sets the user, so the third attempt reaches `Login` again.
  engine.instance.Login.mockResolvedValueOnce(false)
  expect(await request('IM_LOGIN', user('a'))).toBeUndefined()
  engine.instance.Login.mockRejectedValueOnce(failure)
  expect(await request('IM_LOGIN', user('a'))).toEqual(failure)
  expect(await request('IM_LOGIN', user('a'))).toBe('succes')
})

test('sign-ins and sign-outs take effect in the order they were asked for', async () => {
  // Holds whom the engine last signed in, so the end state is checked apart from the replies.
  let online = ''
  engine.instance.Login.mockImplementation(async (userHashId: string) => {
    online = userHashId
    return true
  })
  engine.instance.Logout.mockImplementation(async () => {
    online = ''
  })
  await create()
  const signIn = (userHashId: string) => request('IM_LOGIN', user(userHashId))
  const signOut = () => request('IM_CLEAR')
  const outcome = async (...asked: Promise<unknown>[]) => [...(await Promise.all(asked)), online]

  expect(await outcome(signIn('b'), signOut())).toEqual(['succes', undefined, ''])
  expect(await outcome(signIn('a'))).toEqual(['succes', 'a'])
  // Starts with a online: b replaces a, then a replaces b, so the one asked for last remains.
  expect(await outcome(signIn('b'), signIn('a'))).toEqual(['succes', 'succes', 'a'])
  // The sign-out clears the user first, so a passes through `Login` again and is not taken for
  // still signed in.
  expect(await outcome(signOut(), signIn('a'))).toEqual([undefined, 'succes', 'a'])
})

test('a sign-out ends the sign-ins before it, which may hang, and none after it', async () => {
  const { Login, Logout } = engine.instance
  await create()
  // The sign-ins of a and b can end only through the sign-out; c's ends by itself.
  Login.mockImplementation((name) => (name === 'c' ? Promise.resolve(true) : new Promise(() => {})))
  const pending = [request('IM_LOGIN', user('a')), request('IM_LOGIN', user('b'))]
  // Makes sure that a's sign-in is already running, with b's queued behind it, when the sign-out
  // comes.
  await vi.waitFor(() => expect(Login).toHaveBeenCalled())
  const signedOut = request('IM_CLEAR')
  const next = request('IM_LOGIN', user('c'))
  // Both took the promise of the same coming sign-out when they were asked for, so one `IM_CLEAR`
  // ends both. c was asked for later and holds the next promise.
  expect(await Promise.all(pending)).toMatchObject([{ errorCode: -1 }, { errorCode: -1 }])
  await signedOut
  expect(Logout).toHaveBeenCalledOnce()
  expect(await next).toBe('succes')
})

test('a page that hears of a kick-off can sign in again at once', async () => {
  await create()
  await request('IM_LOGIN', user('a'))
  let again: Promise<unknown> | undefined
  // Signs in from within the send, as early as a page could react. The second `Login` counted
  // below shows that the driver had forgotten the user by then.
  send.mockImplementation(() => {
    again = request('IM_LOGIN', user('a'))
  })
  engine.listener().OnKickedOffline()
  expect(send).toHaveBeenCalledWith('IM_ON_KICK_OFF', { type: 'multipleAccount' })
  expect(await again).toBe('succes')
  expect(engine.instance.Login).toHaveBeenCalledTimes(2)
})

test('the topic that was opened last is the one that closes', async () => {
  const { ActiveTopic, DeactiveTopic } = engine.messages
  await create()
  // No topic has been opened yet, so there is none to close.
  await request('IM_SET_TOPIC_DE_ACTIVE')
  expect(DeactiveTopic).not.toHaveBeenCalled()
  // The driver remembers a single topic: 2 takes the place of 1.
  for (const topicID of ['1', '2']) await request('IM_SET_TOPIC_ACTIVE', { groupID: 'g', topicID })
  expect(ActiveTopic).toHaveBeenLastCalledWith('g', '2')
  await request('IM_SET_TOPIC_DE_ACTIVE')
  expect(DeactiveTopic).toHaveBeenCalledExactlyOnceWith('g', '2')
})

test('quitting waits for the sign-out, but not for long', async () => {
  vi.useFakeTimers()
  await create()
  await request('IM_LOGIN', user('a'))
  // Never ends, so the clean-up has to give up after its limit of 1000 ms: at 900 the instance
  // still stands, at 900 + 100 it is destroyed.
  engine.instance.Logout.mockReturnValueOnce(new Promise(() => {}))
  const clean = im.onlyClean()
  await vi.advanceTimersByTimeAsync(900)
  expect(engine.manager.DestroyInstance).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(100)
  await clean
  expect(engine.manager.DestroyInstance).toHaveBeenCalled()
})

/**
 * As used below, type 1 carries text, 2 `customInfo` and 3 `imageInfo`.
 */
const outgoing = (type: number, payload: object) => ({
  type,
  payload,
  topicId: 'topic',
  cloudCustomData: '{"dot":{}}',
})

test('a mention makes another kind of text, and custom messages go without an id holder', async () => {
  const { CreateTextMessage, CreateTextAtMessage, CreateCustomMessageFull, SendMessage } =
    engine.messages
  await create()
  await request('IM_SEND_MESSAGE', outgoing(1, { text: 'hi', atUserList: [] }))
  expect(CreateTextMessage).toHaveBeenCalledWith('hi')
  await request('IM_SEND_MESSAGE', outgoing(1, { text: 'hi', atUserList: ['b'] }))
  expect(CreateTextAtMessage).toHaveBeenCalledWith('hi', ['b'])
  const customInfo = { data: '{}', extension: '' }
  await request('IM_SEND_MESSAGE', outgoing(2, { customInfo }))
  const [data, none] = [toBytes('{}'), toBytes('')]
  expect(CreateCustomMessageFull).toHaveBeenCalledWith('', data, '', none)
  // Index 6 is the id holder, the seventh argument of `SendMessage`: an object for both texts,
  // undefined for the custom message.
  expect(SendMessage.mock.calls.map((values: unknown[]) => values[6])).toEqual([
    { retVal: '' },
    { retVal: '' },
    undefined,
  ])
})

test('a picture is announced first and gets its addresses and custom data afterwards', async () => {
  await create()
  const size = { uuid: 'u', type: 0, size: 5n, width: 1, height: 1, url: 'https://a.example/1' }
  const imageInfo = { ...size, path: '', imageInfoArray: [size, size, size] }
  const sent = await request('IM_SEND_MESSAGE', outgoing(3, { imageInfo }))
  // This snapshot dates from before the addresses were filled in, so its image list is empty,
  // while the sent message has three entries.
  const announced = await engine.messages.PreSendMessage.mock.results[0]?.value
  expect(announced.msg).toEqual({ elemList: [{ elemType: 3, path: '', imageList: [] }] })
  expect(sent).toEqual({
    msg: {
      elemList: [{ elemType: 3, path: '', imageList: [size, size, size] }],
      cloudCustomData: toBytes('{"dot":{}}'),
    },
  })
})

test('a failed send tells the code of the engine, and only a code of the engine', async () => {
  await create()
  engine.messages.SendMessage.mockRejectedValueOnce(failure)
  const text = outgoing(1, { text: 'hi' })
  // The engine's code appears as `code` and at the end of the message, and the bytes of
  // `customResult` come back as text.
  expect(await request('IM_SEND_MESSAGE', text)).toEqual({
    rejected: { name: 'PCSDK_Error', code: 10107, data: '{"a":1}', message: '禁言-10107' },
  })
  // Fails without an engine code, so the reply has no `code` and a general message.
  expect(await request('IM_SEND_MESSAGE', outgoing(4, {}))).toEqual({
    rejected: { name: 'PCSDK_Error', data: {}, message: '发送失败, 请稍后再试' },
  })
})

test('history pages hold at most 40 messages and start with the given one', async () => {
  await create()
  const page = (more: object) => ({ topicID: 'topic', direction: 0, sequence: '9', ...more })
  // A missing count and 0 both become 40, 100 is cut to 40, and 15 stays. Direction 1 asks for
  // newer messages, hence `getType` 2 in the last call.
  for (const more of [{}, { count: 0 }, { count: 100 }, { count: 15, direction: 1 }]) {
    await request('IM_GET_MESSAGE_HOPPING_LIST', page(more))
  }
  const asked = { groupID: 'topic', lastMsgSeq: 9n, getType: 1, count: 40 }
  expect(engine.messages.GetHistoryMessageList.mock.calls).toEqual([
    [asked],
    [asked],
    [asked],
    [{ ...asked, getType: 2, count: 15 }],
  ])
  // Neither a safe integer nor digits, so the schema refuses it before the driver is called.
  expect(await request('IM_GET_MESSAGE_HOPPING_LIST', page({ sequence: 1.5 }))).toEqual({
    rejected: {},
  })
})

test('values pass unchanged, wrong shapes are rejected, and other windows get no answer', async () => {
  // Far above 2^53, so it would not survive in general as a number; it has to stay a bigint all
  // the way.
  expect(await request('IM_PING_PONG', 2n ** 63n)).toBe(2n ** 63n)
  expect(await request('IM_SET_TOPIC_ACTIVE')).toEqual({ rejected: {} })
  // Without `msgID` an object is not taken for a message of the engine.
  expect(await request('IM_REVOKE_MSG', {})).toEqual({ rejected: {} })
  const reply = await callHost(openPage('loginBox'), 'IM_PING_PONG', [1])
  expect(reply).toMatchObject({ ok: false })
})
