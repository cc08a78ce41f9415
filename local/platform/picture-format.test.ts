import { expect, test } from 'vitest'
import { readPictureFormat } from './picture-format'

// The first bytes of pictures of 7 x 5 pixels.
test.each([
  ['gif', 'R0lGODlhBwAFAA=='],
  ['webp', 'UklGRlAAAABXRUJQVlA4IEQAAADwAgCdASoHAAUA'],
  ['webp', 'UklGRjgAAABXRUJQVlA4TCwAAAAvBgABAAQ='],
  ['bmp', 'Qk0CAQAAAAAAAIoAAAB8AAAABwAAAAUAAAA='],
  ['jpg', '/9j/4AAQSkZJRgABAQAAAQABAAD/wAARCAAFAAc='],
])('the size of a %s', (fileType, head) => {
  const bytes = Buffer.from(head, 'base64')
  expect(readPictureFormat(bytes)).toEqual({ fileType, width: 7, height: 5 })
  expect(readPictureFormat(bytes.subarray(0, -3))).toBeUndefined()
})
