import { afterEach, expect, test, vi } from 'vitest'
import { handleSrc, toPictureName } from './save-picture'
import { uploadExcel } from './spreadsheets'

afterEach(() => vi.unstubAllGlobals())

test.each([
  [
    'https://a.example/p.webp?w=1',
    'p.webp',
    'https://a.example/p.webp?imageView2/format/png',
    'p.png',
  ],
  ['https://a.example/p', 'a.b', 'https://a.example/p?imageView2/format/png', 'a.png'],
  ['https://a.example/p.PNG?w=1', 'p.webp', 'https://a.example/p.PNG?w=1', 'p.webp'],
])('%s as %s is saved from %s as %s', (address, fileName, src, name) => {
  expect(handleSrc(address, fileName)).toEqual({ src, name })
})

test.each([
  ['lake.jpg', 'image/png', 'lake.jpg'],
  ['0f3a', 'image/jpeg', '0f3a.jpg'],
  ['lake.jpg.exe', 'application/x-msdownload', 'lake.jpg.exe.png'],
])('what somebody sent as %s (%s) is saved as %s', (name, type, saved) => {
  expect(toPictureName(name, type)).toBe(saved)
})

/** A file picker that the user leaves like this. */
function leavePicker(event: 'change' | 'cancel', files: string[]) {
  const input = Object.assign(new EventTarget(), {
    files,
    click: () => input.dispatchEvent(new Event(event)),
  })
  vi.stubGlobal('document', { createElement: () => input })
}

test('chosen files are answered in order, and a closed picker changes nothing', async () => {
  leavePicker('change', ['a', 'b'])
  expect(await uploadExcel({ multiple: true })).toEqual(['a', 'b'])
  await expect(uploadExcel({ maxCount: 1 })).rejects.toThrow('最多支持1个文件')

  leavePicker('change', [])
  await expect(uploadExcel()).rejects.toThrow('请先选择文件')

  leavePicker('cancel', [])
  expect(await uploadExcel()).toBeUndefined()
})
