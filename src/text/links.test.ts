import { afterEach, expect, test, vi } from 'vitest'
import { jumpRoom, openLink } from './links'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['https://a.example/x', 'https://a.example/x'],
  ['http://a.example', 'http://a.example'],
  ['a.example/x', 'https://a.example/x'],
  ['a.example/?to=http://b.example', 'https://a.example/?to=http://b.example'],
  ['localhost:8080/http', 'https://localhost:8080/http'],
  ['javascript:alert(1)', undefined],
  ['ftp://a.example', undefined],
  ['javascript:open("http://a.example")', undefined],
  ['file:///http', undefined],
  ['http://', undefined],
  ['', undefined],
])('%s opens %s', (address, opened) => {
  const open = vi.fn()
  vi.stubGlobal('window', { open })
  openLink(address)
  expect(open.mock.calls).toEqual(opened ? [[opened]] : [])
})

test('a live room opens on the main site of the window’s configuration', () => {
  const open = vi.fn()
  vi.stubGlobal('window', { open })
  vi.stubGlobal('hostChannel', { environment: { config: { MAIN_URL: 'http://localhost:1' } } })
  jumpRoom(12)
  jumpRoom(undefined)
  expect(open.mock.calls).toEqual([['http://localhost:1/12']])
})
