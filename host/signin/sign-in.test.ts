import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const disk = vi.hoisted(() => new Map<string, unknown>())
const post = vi.hoisted(() => vi.fn())
const system = vi.hoisted(() => ({ isWindows: false }))

vi.mock('electron', () => import('../testing/electron'))
vi.mock('../store/storage', () => ({ storage: disk }))
vi.mock('../logs/logger', () => ({ logger: { info() {}, error() {} } }))
vi.mock('../webapi/main-http', () => ({ mainHttp: { post } }))
vi.mock('../webapi/server-time', () => ({
  getNowTimeInServer: async () => now(),
  estimateTimeInServer: () => now(),
}))
vi.mock('../config/system', () => ({ systemName: 'linux', isWindows: () => system.isWindows }))

const now = () => Date.now() / 1000

const session = (name: string, seconds = 7200) => ({
  short_token: { uid: 7, biz_type: 49, short_token: `short-${name}`, expire_in: now() + seconds },
  long_token: `long-${name}`,
  jwt_token: `jwt-${name}`,
})
const success = (data: unknown) => ({ error: 0, data, originResponse: {} })
const refusal = { error: 902, data: null }
const signedOut = { token: '', jwt_token: '', long_token: '' }

/** A start of the application, with what the last one left on the disk. */
async function start() {
  vi.resetModules()
  const { signIn } = await import('./sign-in')
  const { sharedConfig } = await import('../device/shared-config')
  const { userIdentityIdList } = await import('../windows/identity-groups')
  return { signIn, sharedConfig, userIdentityIdList, started: signIn.start() }
}

/** A start with a fresh sign-in, before the passport is asked for anything. */
async function startSignedIn(seconds?: number) {
  const application = await start()
  await application.started
  await application.signIn.loginSuccess(session('1', seconds))
  return application
}

function answerLater() {
  let answer: (reply: unknown) => void = () => {}
  post.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve
    }),
  )
  return (reply: unknown) => answer(reply)
}

beforeEach(() => {
  vi.useFakeTimers()
  disk.set('loginInfo', {})
  disk.set('passportCookies', [])
  system.isWindows = false
  post.mockReset().mockRejectedValue(new TypeError('fetch failed'))
})
afterEach(() => vi.useRealTimers())

test('ten minutes without network sign nobody out, and the next try renews the token', async () => {
  const { signIn } = await startSignedIn(90)
  await vi.advanceTimersByTimeAsync(10 * 60_000)
  expect(post.mock.calls.length).toBeGreaterThan(5)
  expect(await signIn.getLoginInfo()).toMatchObject({ token: '7_49_short-1' })

  post.mockResolvedValue(success(session('2')))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await signIn.getLoginInfo()).toMatchObject({ token: '7_49_short-2', jwt_token: 'jwt-2' })
})

test('a token is renewed once less than two minutes are left', async () => {
  await startSignedIn(180)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(post).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(post).toHaveBeenCalledTimes(1)
})

test('a call after a long sleep leaves with a renewed token, one without network as it can', async () => {
  const { signIn } = await startSignedIn(7200)
  vi.setSystemTime(Date.now() + 8 * 3600_000)
  expect(await signIn.getTokens()).toMatchObject({ token: '7_49_short-1' })
  post.mockResolvedValue(success(session('2')))
  const both = await Promise.all([signIn.getTokens(), signIn.getTokens()])
  expect(both).toMatchObject([{ token: '7_49_short-2' }, { jwt_token: 'jwt-2' }])
  expect(post).toHaveBeenCalledTimes(2)

  // Now the clock alone is hours ahead.
  vi.setSystemTime(Date.now() + 8 * 3600_000)
  await signIn.getTokens()
  expect(post).toHaveBeenCalledTimes(2)
})

test.each([
  ['a refusal ends the sign-in', refusal, signedOut],
  ['an answer without a sign-in changes nothing', success(null), session('1')],
  [
    'a token that the answer lacks stays',
    success({ short_token: { short_token: 'short-2' } }),
    { token: '7_49_short-2', long_token: 'long-1', jwt_token: 'jwt-1' },
  ],
])('%s', async (_title, reply, { short_token: _, ...expected }: Record<string, unknown>) => {
  const { signIn } = await startSignedIn()
  post.mockResolvedValue(reply)
  expect(await signIn.refreshToken()).toMatchObject(expected)
})

test('a user without a long token does not get that of the last one', async () => {
  const { signIn } = await startSignedIn()
  const { short_token } = session('2')
  await signIn.loginSuccess({ short_token: { ...short_token, uid: 8 } })
  expect(await signIn.getLoginInfo()).toMatchObject({ ...signedOut, token: '8_49_short-2' })
})

test('whoever asks during a refresh shares it', async () => {
  const { signIn } = await startSignedIn()
  post.mockResolvedValue(success(session('2')))
  const records = await Promise.all([signIn.refreshToken(), signIn.refreshToken()])
  expect(post).toHaveBeenCalledTimes(1)
  expect(records[0]).toBe(records[1])
})

test.each([
  ['success', success(session('2'))],
  ['refusal', refusal],
])('a late %s counts for nobody who signed in meanwhile', async (_kind, reply) => {
  const { signIn } = await startSignedIn()
  const answer = answerLater()
  const refreshed = signIn.refreshToken()
  await vi.advanceTimersByTimeAsync(0)
  await signIn.loginSuccess(session('3'))
  answer(reply)
  expect(await refreshed).toMatchObject({ token: '7_49_short-3' })
})

test.each([
  ['holds', 7200, 1_000],
  ['has ended', -1, 10_000],
])(
  'a start whose token %s waits no longer for the passport than it should',
  async (_, seconds, patience) => {
    await startSignedIn(seconds)
    const answer = answerLater()
    const { signIn } = await start()
    const ready = vi.fn()
    signIn.waitLoginDataReady().then(ready)
    await vi.advanceTimersByTimeAsync(patience - 1)
    expect(ready).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(1)
    expect(ready).toHaveBeenCalled()

    answer(success(session('2')))
    await vi.advanceTimersByTimeAsync(0)
    expect(await signIn.getLoginInfo()).toMatchObject({ token: '7_49_short-2' })
  },
)

test('calls wait together for a silent passport, and then go out without asking it', async () => {
  const { signIn } = await startSignedIn(7200)
  vi.setSystemTime(Date.now() + 8 * 3600_000)
  const answer = answerLater()
  const left = vi.fn()
  signIn.getTokens().then(left)
  await vi.advanceTimersByTimeAsync(8000)
  signIn.getTokens().then(left)
  await vi.advanceTimersByTimeAsync(1999)
  expect(left).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(left).toHaveBeenCalledTimes(2)

  // The request has been given up, and the next one gets no answer either.
  answer(Promise.reject(new TypeError('fetch failed')))
  await vi.advanceTimersByTimeAsync(0)
  answerLater()
  signIn.getTokens().then(left)
  await vi.advanceTimersByTimeAsync(0)
  expect(left).toHaveBeenCalledTimes(3)
})

test('a sign-out counts at once and reaches the passport with the tokens that it ends', async () => {
  const { signIn, userIdentityIdList } = await startSignedIn()
  userIdentityIdList.setIdentityList(1, ['5'])
  const answer = answerLater()
  const { clearData } = (await import('electron')).session.defaultSession
  vi.mocked(clearData).mockClear()
  const record = signIn.logout()
  await vi.advanceTimersByTimeAsync(0)
  expect(await signIn.getLoginInfo()).toEqual(signedOut)
  expect(userIdentityIdList.getIdentityList()).toEqual([])
  const origins = expect.arrayContaining(['https://www.zerva.example'])
  expect(clearData).toHaveBeenCalledExactlyOnceWith({ dataTypes: ['cache'], origins })
  expect(post).toHaveBeenCalledWith(
    '/app/logout',
    expect.objectContaining({ long_token: 'long-1' }),
    expect.objectContaining({ inlineToken: { token: '7_49_short-1', jwtToken: 'jwt-1' } }),
  )
  answer(success(null))
  expect(await record).toEqual(signedOut)
})

test('a sign-out that the passport did not hear of fails, and holds', async () => {
  const { signIn } = await startSignedIn()
  await expect(signIn.logout()).rejects.toThrow('fetch failed')
  expect(await signIn.getLoginInfo()).toEqual(signedOut)
})

test('on Windows a start by the PC client asks for its sign-in while nobody is signed in', async () => {
  system.isWindows = true
  const { signIn, sharedConfig } = await start()
  const onAutoLogin = vi.fn()
  signIn.on('autoLoginByPCClient', onAutoLogin)
  sharedConfig.setIsOpenedByPCClient(true)
  expect(await signIn.waitLoginDataReady()).toEqual({ needAutoLoginByPCClient: true })
  expect(onAutoLogin).not.toHaveBeenCalled()

  sharedConfig.setIsOpenedByPCClient(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(onAutoLogin).toHaveBeenCalledTimes(1)

  await signIn.loginSuccess(session('1'))
  sharedConfig.setIsOpenedByPCClient(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(onAutoLogin).toHaveBeenCalledTimes(1)
  expect(await signIn.waitLoginDataReady()).toEqual({ needAutoLoginByPCClient: false })
})
