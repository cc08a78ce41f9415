import type { CDPSession, Page } from 'playwright-core'
import { expect } from 'vitest'
import { loadModule } from '../scripts/page-module.mjs'
import type * as Editor from './harness/editor-surface'
import { test as base } from './harness/test'

declare const editorModule: typeof Editor
declare global {
  var surface: Editor.EditorSurface
  var heardFromSurface: string[]
}

/** An empty editor in the main window's page, that is written in as a person does. */
const test = base.extend('editor', async ({ app }) => {
  const page = await app.window('mainWindow')
  const isLoaded = await page.evaluate(() => 'editorModule' in globalThis)
  if (!isLoaded) await loadModule(page, 'tests/harness/editor-surface.ts', 'editorModule')
  await page.evaluate(() => {
    const place = document.createElement('div')
    place.style.cssText = 'position:fixed;inset:100px;z-index:9999;background:#222'
    document.body.replaceChildren(place)
    globalThis.heardFromSurface = []
    const hear = (event: string) => () => heardFromSurface.push(event)
    globalThis.surface = new editorModule.EditorSurface(place, 'editor', {
      onChange: () => {},
      onEnter: hear('enter'),
      onTooLong: hear('too long'),
      onMetaPaste: hear('files'),
      onTrigger: () => {},
      onKey: () => false,
    })
    surface.focus()
  })
  return new Writer(page, await page.context().newCDPSession(page))
})

class Writer {
  readonly page: Page
  readonly #devtools: CDPSession

  constructor(page: Page, devtools: CDPSession) {
    this.page = page
    this.#devtools = devtools
  }

  text = () => this.page.evaluate(() => editorModule.getDomText(surface.content))
  heard = () => this.page.evaluate(() => heardFromSurface)
  press = async (...keys: string[]) => {
    for (const key of keys) await this.page.keyboard.press(key)
  }
  type = (text: string) => this.page.keyboard.type(text)

  /** Letters that an input method shows until a word is chosen. */
  async compose(letters: string) {
    for (let length = 1; length <= letters.length; length++) {
      const text = letters.slice(0, length)
      await this.#devtools.send('Input.imeSetComposition', {
        text,
        selectionStart: length,
        selectionEnd: length,
      })
    }
  }
  async choose(word: string) {
    await this.#devtools.send('Input.insertText', { text: word })
    // For 20 ms the editor has not quite ended the composition, and for 50 more it holds the caret:
    // nobody's next key comes as soon. A wait begun later also ends later, at any speed.
    await this.page.evaluate(async () => {
      for (const wait of [25, 55]) await new Promise((resolve) => setTimeout(resolve, wait))
    })
  }

  insertChip = (name: string) =>
    this.page.evaluate((name) => surface.insert(editorModule.toChip({ id: '1', name })), name)
  insertText = (text: string) =>
    this.page.evaluate((text) => surface.type(editorModule.toContent(text)), text)

  paste = (text: string, html = '') =>
    this.page.evaluate(
      ([text = '', html = '']) => {
        const clipboardData = new DataTransfer()
        clipboardData.setData('text/plain', text)
        clipboardData.setData('text/html', html)
        const options = { clipboardData, bubbles: true, cancelable: true }
        surface.element.dispatchEvent(new ClipboardEvent('paste', options))
      },
      [text, html],
    )
}

test('letters are composed beside emoji and chips, and stay where they were written', async ({
  editor,
}) => {
  await editor.insertText('[赞]')
  await editor.compose('nihao')
  await editor.choose('你好')
  expect(await editor.text()).toBe('[赞]你好')
  await editor.insertChip('甲&amp;乙')
  await editor.compose('hao')
  await editor.choose('好')
  expect(await editor.text()).toBe('[赞]你好@甲&乙 好')
  await editor.press('Home')
  await editor.compose('wo')
  await editor.choose('我')
  expect(await editor.text()).toBe('我[赞]你好@甲&乙 好')
  await editor.press('ArrowRight', 'ArrowRight')
  await editor.type('x')
  expect(await editor.text()).toBe('我[赞]你x好@甲&乙 好')
})

test('chips and emoji are deleted whole, and undone', async ({ editor }) => {
  await editor.insertText('一[微笑]')
  await editor.insertChip('甲')
  await editor.press('Backspace')
  expect(await editor.text()).toBe('一[微笑]@甲')
  await editor.press('Backspace')
  expect(await editor.text()).toBe('一[微笑]')
  await editor.press('Backspace')
  expect(await editor.text()).toBe('一')
  await editor.press('Control+z')
  expect(await editor.text()).toContain('一[微笑]')
  await editor.page.evaluate(() => surface.clear())
  await editor.press('Control+z', 'Control+z')
  expect(await editor.text()).toBe('')
})

test('Enter sends, with Shift it breaks the line', async ({ editor }) => {
  await editor.type('一')
  await editor.press('Shift+Enter')
  await editor.type('二')
  await editor.press('Enter')
  expect([await editor.text(), await editor.heard()]).toEqual(['一\n二', ['enter']])
})

test('pasted text is text, and is cut to the room that is left', async ({ editor }) => {
  await editor.paste('a\r\nb[赞]&lt;', '<b>not this</b>')
  expect(await editor.text()).toBe('a\nb[赞]&lt;')
  await editor.paste('')
  await editor.paste('长'.repeat(2000))
  expect(await editor.text()).toHaveLength(1000)
  expect(await editor.heard()).toEqual(['files'])
})

test('no more than 1,000 characters can be written, and what is composed counts when it is done', async ({
  editor,
}) => {
  await editor.paste('长'.repeat(998))
  await editor.compose('nihao')
  await editor.choose('你好')
  expect([(await editor.text()).slice(996), await editor.heard()]).toEqual(['长长你好', []])
  await editor.compose('a')
  await editor.choose('啊')
  await expect.poll(editor.heard).toEqual(['too long'])
  expect((await editor.text()).slice(996)).toBe('长长你好')
  await editor.type('x')
  expect([(await editor.text()).length, await editor.heard()]).toEqual([
    1000,
    ['too long', 'too long'],
  ])

  await editor.insertChip('甲')
  await editor.press('Backspace')
  expect((await editor.text()).slice(996)).toBe('长长你好@甲')
  await editor.type('x')
  expect((await editor.text()).slice(996)).toBe('长长你好@甲')
})
