import { EventEmitter } from 'node:events'
import { beforeEach, expect, test, vi } from 'vitest'
import { application, connectApplication } from './application.ts'
import { dialog, findCancelButton, openDialogs } from './dialog.ts'

beforeEach(() => {
  vi.stubEnv('ZV_SHELL_CONTROL', 'test')
  connectApplication({ ...application, isReady: () => true })
})

test('a message box waits for one of its buttons', async () => {
  const answer = dialog.showMessageBox({ message: '?', buttons: ['取消', '确定'] })
  const [box] = openDialogs
  expect(() => box?.answer('是')).toThrow('no button "是", but: 取消, 确定')
  box?.answer('确定')
  expect(await answer).toEqual({ response: 1, checkboxChecked: false })
  expect(openDialogs).toEqual([])
  expect(() => box?.answer('确定')).toThrow('already answered')
})

test.each([
  [{ buttons: ['Yes', 'No'] }, 1],
  [{ buttons: ['OK', 'Cancel', 'No'] }, 1],
  [{ buttons: ['取消', '确定'] }, 0],
  [{ buttons: ['确定', '取消'], defaultId: 0 }, 1],
  [{ buttons: ['确定'], defaultId: 0 }, 0],
  [{ buttons: ['a', 'b', 'Cancel'], cancelId: 0 }, 0],
])('Esc in %o presses button %i', (options, expected) => {
  expect(findCancelButton({ message: '', ...options })).toBe(expected)
})

test('a closed parent window and an abort signal cancel the dialog', async () => {
  const window = new EventEmitter()
  const open = dialog.showOpenDialog(window as unknown as Electron.BaseWindow, { title: 'a' })
  expect(openDialogs[0]?.window).toBe(window)
  window.emit('closed')
  expect(await open).toEqual({ canceled: true, filePaths: [] })

  const stop = new AbortController()
  const box = dialog.showMessageBox({
    message: '?',
    buttons: ['a', 'b'],
    cancelId: 1,
    signal: stop.signal,
  })
  stop.abort()
  expect((await box).response).toBe(1)
})

test('file dialogs give the chosen paths, and several only where asked for', async () => {
  const single = dialog.showOpenDialog({})
  const [dialogForOne] = openDialogs
  if (dialogForOne?.kind !== 'open') throw new Error('expected an open dialog')
  expect(() => dialogForOne.answer(['/a', '/b'])).toThrow('one path')
  dialogForOne.answer('/a')
  expect(await single).toEqual({ canceled: false, filePaths: ['/a'] })
  const save = dialog.showSaveDialog({ defaultPath: '/a.png' })
  openDialogs[0]?.answer('/b.png')
  expect(await save).toEqual({ canceled: false, filePath: '/b.png' })
})

test('no dialog opens before the application is ready', () => {
  connectApplication({ ...application, isReady: () => false })
  expect(() => dialog.showMessageBox({ message: '' })).toThrow('after app is ready')
})
