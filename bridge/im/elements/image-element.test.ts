import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { ImageElement } from './image-element'

const placeholder = 'https://pictures.test/blank.png'

beforeAll(() => {
  vi.stubGlobal('hostChannel', { environment: { config: { UPLOAD_DEFAULT_IMG: placeholder } } })
})
afterAll(() => vi.unstubAllGlobals())

test('a received picture has three sizes, the middle one for the chat', () => {
  const original = { url: '//pictures.test/a', type: 3, size: '9', width: 1920, height: 1080 }
  const { content } = new ImageElement({ imageInfoArray: [original, original] })
  expect(content.imageInfoArray).toMatchObject([
    { type: 0, sizeType: 1, url: 'https://pictures.test/a', imageUrl: 'https://pictures.test/a' },
    { type: 1, sizeType: 2, size: '9' },
    { type: 2, sizeType: 3, url: 'https://pictures.test/a/rsbase', width: 1280, height: 720 },
  ])
})

test('a picked picture shows itself and goes to the engine with the uploaded addresses', () => {
  const element = new ImageElement({ file: { files: [new File(['picture'], 'a.png')] } })
  const shown = element.content.imageInfoArray.map(({ url }) => url)
  expect(shown).toEqual(Array(3).fill(expect.stringMatching(/^blob:/)))
  expect(element.sendable()).toBe(false)

  const uploaded = { url: 'https://pictures.test/b', size: 7, width: 2, height: 1, uuid: 'md5' }
  element.updateImageInfoArray([uploaded, { ...uploaded, type: 1, url: `${uploaded.url}/rs198` }])
  element.updateImageFormat('jpeg')
  expect(element.content.imageFormat).toBe(1)
  expect(element.sendable()).toBe(true)
  expect(element.content.imageInfoArray.map(({ url }) => url)).toEqual(shown)
  expect(element.getCppElement()).toMatchObject({
    ...uploaded,
    size: 7n,
    path: '',
    imageInfoArray: [{ size: 7n }, { url: 'https://pictures.test/b/rs198' }, { size: 0n, url: '' }],
  })
})
