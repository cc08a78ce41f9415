import { existsSync } from 'node:fs'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { endChild, exitCode, startChild } from '../../scripts/children.mjs'
import { repository } from '../../scripts/targets.mjs'
import { newFolder } from '../harness/folders'
import { HostConnection, type HostTask } from '../harness/host-connection'

const application = join(import.meta.dirname, 'application')
const preload = join(application, 'preload.js')
const dataFolder = newFolder('data')
const socket = join(newFolder('host'), 'control')

const start = (...args: string[]) =>
  startChild(
    process.execPath,
    [
      join(repository, 'build', 'local', 'shell.cjs'),
      application,
      `--user-data-dir=${dataFolder}`,
      ...args,
    ],
    { stdio: 'inherit', env: { ...process.env, ZV_SHELL_CONTROL: socket } },
  )

const requests: IncomingMessage[] = []
const server = createServer((request: IncomingMessage, response: ServerResponse) => {
  requests.push(request)
  response.setHeader('Access-Control-Allow-Origin', request.headers.origin ?? '*')
  response.setHeader('Access-Control-Allow-Credentials', 'true')
  response.setHeader('Content-Type', 'text/html')
  response.setHeader('Set-Cookie', ['plain=1; Path=/', 'second=2; Path=/'])
  response.end(
    '<title>foreign</title><script>parent.postMessage(Notification.permission, "*")</script><body><a target="_blank" href="https://a.example/letter">foreign page</a></body>',
  )
})

const child = start()
let connection: HostConnection
const host = <Value, Argument>(task: HostTask<Argument, Value>, argument: Argument) =>
  connection.run(task, argument)

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  await vi.waitFor(() => expect(existsSync(socket)).toBe(true))
  connection = new HostConnection(socket)
  await host(({ electron }) => electron.app.whenReady(), undefined)
})

afterAll(async () => {
  server.close()
  server.closeAllConnections()
  expect(await endChild(child)).toBe(0)
})

const foreign = () => `http://127.0.0.1:${(server.address() as AddressInfo).port}`

/** Opens a hidden window of the test application and gives its number. */
const open = () =>
  host(async ({ electron }, file) => {
    const window = new electron.BrowserWindow({ show: false, webPreferences: { preload: file } })
    await window.loadURL('test-pages://app/start')
    return window.id
  }, preload)

/** Runs a script in the page of a window. */
const inPage = (id: number, script: string) =>
  host(
    ({ electron }, [window, code]) =>
      electron.BrowserWindow.fromId(window)?.webContents.executeJavaScript(code),
    [id, script] as const,
  )

test('values cross between page and host as structured clones, in the order sent', async () => {
  const id = await open()
  await host(({ electron }) => {
    const { ipcMain } = electron
    ipcMain.handle('echo', (_event, value) => value)
    ipcMain.handle('fail', () => {
      throw new Error('no')
    })
    const order: unknown[] = []
    ipcMain.on('count', (_event, value) => order.push(value))
    ipcMain.handle('counted', (event) => {
      for (const value of [1, 2, 3]) event.sender.send('told', value)
      return order
    })
  }, undefined)

  const page = `(async () => {
    const back = await shell.invoke('echo', {
      bytes: new Uint8Array([0, 255]), wide: 2n ** 63n, at: new Date(5), none: undefined,
      map: new Map([['a', new Set([1])]]), odd: [NaN, -0], text: '频道\\u2028',
    })
    const told = []
    shell.on('told', async (value) => {
      told.push(value)
      await null
      told.push(-value)
    })
    shell.send('count', 'a'); shell.send('count', 'b')
    const order = await shell.invoke('counted')
    const failure = (call) => call().then(() => 'no failure', (error) => error.message)
    return {
      bytes: back.bytes instanceof Uint8Array && [...back.bytes], wide: String(back.wide),
      at: back.at.getTime(), none: 'none' in back && back.none === undefined,
      map: back.map.get('a').has(1), odd: Number.isNaN(back.odd[0]) && Object.is(back.odd[1], -0),
      text: back.text, order, told,
      failed: await failure(() => shell.invoke('fail')),
      unanswered: await failure(() => shell.invoke('nobody')),
      uncloneable: await failure(async () => shell.invoke('echo', { call() {} })),
    }
  })()`
  expect(await inPage(id, page)).toEqual({
    bytes: [0, 255],
    wide: '9223372036854775808',
    at: 5,
    none: true,
    map: true,
    odd: true,
    text: '频道\u2028',
    order: ['a', 'b'],
    told: [1, -1, 2, -2, 3, -3],
    failed: "Error invoking remote method 'fail': Error: no",
    unanswered: "Error invoking remote method 'nobody': Error: No handler registered for 'nobody'",
    uncloneable: expect.stringContaining('could not be cloned'),
  })
})

test('a preload publishes copies, with functions as new ones each time', async () => {
  const id = await open()
  const page = `(() => {
    const call = () => 1
    let failure
    try { shell.fail() } catch (error) { failure = error.message }
    shell.shape.sides = 5
    return { failure, sides: shell.shape.sides, area: typeof shell.shape.area,
      same: shell.same(call) === call, works: shell.same(call)(), node: typeof require }
  })()`
  expect(await inPage(id, page)).toEqual({
    failure: 'told as it is',
    sides: 4,
    area: 'undefined',
    same: false,
    works: 1,
    node: 'undefined',
  })
})

test('foreign frames run scripts of the host but get neither preload nor host', async () => {
  const id = await open()
  const seen = host(
    ({ electron }, window) =>
      new Promise((resolve) => {
        electron.BrowserWindow.fromId(window)?.webContents.once(
          'frame-created',
          (_event, { frame }) =>
            frame?.once('dom-ready', async () =>
              resolve([
                frame.url,
                frame.parent === frame.top,
                await frame.executeJavaScript(
                  '[document.title, typeof shell, Object.keys(window).filter((key) => /shell/i.test(key)).length]',
                ),
              ]),
            ),
        )
      }),
    id,
  )
  await inPage(id, `document.body.innerHTML = '<iframe src="${foreign()}/frame"></iframe>'`)
  expect(await seen).toEqual([`${foreign()}/frame`, true, ['foreign', 'undefined', 0]])
})

test('a link in a foreign frame asks the application, and opens nothing by itself', async () => {
  const id = await open()
  const asked = host(
    ({ electron }, window) =>
      new Promise((resolve) => {
        const page = electron.BrowserWindow.fromId(window)?.webContents
        page?.setWindowOpenHandler(({ url }) => {
          resolve([url, electron.BrowserWindow.getAllWindows().length])
          return { action: 'deny' }
        })
        page?.once('frame-created', (_event, { frame }) =>
          frame?.once('dom-ready', () =>
            frame.executeJavaScript('document.links[0].click()', true),
          ),
        )
      }),
    id,
  )
  const windows = await host(({ electron }) => electron.BrowserWindow.getAllWindows().length, null)
  await inPage(id, `document.body.innerHTML = '<iframe src="${foreign()}/frame"></iframe>'`)
  expect(await asked).toEqual(['https://a.example/letter', windows])
})

test('documents may do what the application allows them, from their first script on', async () => {
  await host(({ electron }) => {
    const { defaultSession } = electron.session
    defaultSession.setPermissionCheckHandler(
      (_page, permission, origin) => origin === 'test-pages://app/' && permission !== 'media',
    )
  }, undefined)
  const id = await open()
  const states = `new Promise((resolve) => {
    addEventListener('message', async ({ data }) => {
      const media = await navigator.permissions.query({ name: 'microphone' })
      resolve({ own: Notification.permission, media: media.state, foreign: data })
    })
    document.body.innerHTML = '<iframe src="${foreign()}/frame"></iframe>'
  })`
  expect(await inPage(id, states)).toEqual({ own: 'granted', media: 'denied', foreign: 'denied' })
  await host(
    ({ electron }) => electron.session.defaultSession.setPermissionCheckHandler(null),
    undefined,
  )
})

test('a listener that fails costs the application no other message', async () => {
  const id = await open()
  const failures = host(({ electron }) => {
    electron.ipcMain.on('fails', () => {
      throw new Error('expected')
    })
    electron.ipcMain.handle('answers', () => 1)
    return new Promise<number>((resolve) => {
      let count = 0
      const listen = () => {
        if (++count < 20) return
        process.off('uncaughtException', listen)
        resolve(count)
      }
      process.on('uncaughtException', listen)
    })
  }, undefined)
  const calls = `Promise.all(Array.from({ length: 20 }, () => {
    shell.send('fails')
    return shell.invoke('answers')
  })).then((answers) => answers.length)`
  expect(await inPage(id, calls)).toBe(20)
  expect(await failures).toBe(20)
})

test('a window refuses to close, to leave its page and to open others', async () => {
  const id = await open()
  const result = host(async ({ electron }, window) => {
    const opened = electron.BrowserWindow.fromId(window)
    if (!opened) throw new Error('no window')
    const events: string[] = []
    for (const event of ['close', 'closed', 'show', 'hide', 'minimize', 'restore'] as const) {
      opened.on(event as 'show', () => events.push(event))
    }
    opened.once('close', (event) => event.preventDefault())
    opened.close()
    const isAlive = !opened.isDestroyed()
    opened.show()
    opened.minimize()
    opened.restore()
    opened.hide()
    const visibility = await opened.webContents.executeJavaScript(`new Promise((done) => {
      const look = () => document.hidden && done(document.visibilityState)
      document.addEventListener('visibilitychange', look)
      look()
    })`)
    const asked: string[] = []
    const navigation = new Promise<void>((resolve) =>
      opened.webContents.once('will-navigate', (event, url) => {
        asked.push(url)
        event.preventDefault()
        resolve()
      }),
    )
    opened.webContents.setWindowOpenHandler(({ url }) => {
      asked.push(url)
      return { action: 'deny' }
    })
    const windows = electron.BrowserWindow.getAllWindows().length
    const given = await opened.webContents.executeJavaScript(
      'location = "/other"; open("https://a.example/1")',
    )
    await navigation
    const address = opened.webContents.getURL()
    const title = await opened.webContents.executeJavaScript('document.title')
    const more = electron.BrowserWindow.getAllWindows().length - windows
    return { events, isAlive, visibility, given, asked, address, title, more }
  }, id)
  expect(await result).toEqual({
    events: ['close', 'show', 'minimize', 'restore', 'hide'],
    isAlive: true,
    visibility: 'hidden',
    given: null,
    asked: ['https://a.example/1', 'test-pages://app/other'],
    address: 'test-pages://app/start',
    title: '/start',
    more: 0,
  })
})

test('a closed window lives on for a moment, and then refuses whatever is asked of it', async () => {
  const result = host(async ({ electron }) => {
    const window = new electron.BrowserWindow({ show: false })
    let readyCount = 0
    const ready = new Promise<void>((resolve) =>
      window.on('ready-to-show', () => {
        readyCount++
        resolve()
      }),
    )
    await Promise.all([window.loadURL('test-pages://app/start'), ready])
    const loading = window.loadURL('test-pages://app/next').catch((error) => error.message)
    const closed = new Promise((resolve) => window.once('closed', () => resolve('closed')))
    window.close()
    const isVisible = window.isVisible()
    const ended = await closed
    const failure = await Promise.resolve()
      .then(() => window.isVisible())
      .catch((error) => error.message)
    return { readyCount, isVisible, ended, failure, loading: await loading }
  }, undefined)
  expect(await result).toEqual({
    readyCount: 1,
    isVisible: false,
    ended: 'closed',
    failure: 'Object has been destroyed',
    loading: expect.stringContaining('test-pages://app/next'),
  })
})

test('a window that refuses to close keeps the application running', async () => {
  const result = host(async ({ electron }) => {
    const { app, BrowserWindow } = electron
    const events: string[] = []
    for (const event of ['before-quit', 'will-quit', 'quit'] as const) {
      app.on(event as 'quit', () => events.push(event))
    }
    const others = BrowserWindow.getAllWindows().map(
      (window) => new Promise<void>((resolve) => window.once('closed', resolve)),
    )
    new BrowserWindow({ show: false }).once('close', (event) => event.preventDefault())
    app.quit()
    await Promise.all(others)
    return { events, windows: BrowserWindow.getAllWindows().length }
  }, undefined)
  expect(await result).toEqual({ events: ['before-quit'], windows: 1 })
})

test('requests take the headers that the application gives them, and so do cookies', async () => {
  const id = await open()
  await host(({ electron }, url) => {
    const { webRequest } = electron.session.defaultSession
    webRequest.onBeforeSendHeaders({ urls: [`${url}/*`] }, (details, callback) =>
      callback({ requestHeaders: { ...details.requestHeaders, 'X-Version': '7' } }),
    )
    webRequest.onHeadersReceived({ urls: [`${url}/*`] }, ({ responseHeaders = {} }, callback) => {
      const cookies = responseHeaders['Set-Cookie'] ?? []
      callback({
        responseHeaders: {
          ...responseHeaders,
          // Without these two words a page of another site can't be given cookies.
          'Set-Cookie': cookies.map((cookie) => `${cookie}; SameSite=None; Secure`),
        },
      })
    })
  }, foreign())
  const fetched = `fetch('${foreign()}/data', { credentials: 'include' }).then((answer) => answer.text())`
  expect(await inPage(id, fetched)).toContain('foreign page')
  expect(requests.find(({ url }) => url === '/data')?.headers['x-version']).toBe('7')
  const cookies = host(async ({ electron }, url) => {
    const { cookies: jar, webRequest } = electron.session.defaultSession
    webRequest.onBeforeSendHeaders(null)
    webRequest.onHeadersReceived(null)
    await jar.set({ url, name: 'own', value: 'x', expirationDate: Date.now() / 1000 + 100 })
    await jar.remove(url, 'second')
    const found = await jar.get({ url })
    return found.map(({ name, value }) => `${name}=${value}`).sort()
  }, foreign())
  expect(await cookies).toEqual(['own=x', 'plain=1'])
})

test('pages paste what the host copied', async () => {
  const id = await open()
  await host(({ electron }, text) => electron.clipboard.writeText(text), '你好 "x"\n')
  expect(await inPage(id, 'navigator.clipboard.readText()')).toBe('你好 "x"\n')
  await inPage(id, `navigator.clipboard.writeText('back')`)
  expect(await host(({ electron }) => electron.clipboard.readText(), undefined)).toBe('back')
})

test('a second start hands over its arguments and goes', async () => {
  const handed = host(
    ({ electron }) =>
      new Promise<string[]>((resolve) =>
        electron.app.once('second-instance', (_event, argv) => resolve(argv)),
      ),
    undefined,
  )
  const second = start('--key=值', 'link://there')
  expect((await handed).slice(-2)).toEqual(['--key=值', 'link://there'])
  expect(await exitCode(second)).not.toBe(0)
})
