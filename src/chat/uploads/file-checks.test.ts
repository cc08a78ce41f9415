import { expect, test } from 'vitest'
import {
  checkPasted,
  findFault,
  findStickerFault,
  IMAGE_AND_VIDEO_UPLOAD_CONFIG,
} from './file-checks'

const MIB = 1024 * 1024
const file = (type: string, size = 1) => ({ type, size })
const png = file('image/png')

test.each([
  [[], '请先选择文件'],
  [[png, file('video/mp4', 100 * MIB), file('image/jpeg', 10 * MIB)], ''],
  [[file('image/png', 10 * MIB + 1)], '图片最大不超过10M,视频最大不超过100M'],
  [[file('video/mp4', 100 * MIB + 1)], '图片最大不超过10M,视频最大不超过100M'],
  [Array(21).fill(png), '最多支持20张图片或视频'],
  [[...Array(21).fill(png), file('text/plain')], '只能发送jpg、png、gif图片和mp4文件'],
])('chosen files are sent, or refused for their first fault (%#)', (files, fault) => {
  expect(findFault(files, IMAGE_AND_VIDEO_UPLOAD_CONFIG)).toBe(fault)
})

test.each([
  [file('image/gif', 12 * MIB), '图片最大不超过10M'],
  [file('image/png', 40 * MIB), ''],
  [file('image/png', 51 * MIB), '图片最大不超过50M'],
  [file('video/mp4'), '只能发送jpg、png、gif图片'],
])('a sticker that moves has to be smaller (%#)', (sticker, fault) => {
  expect(findStickerFault([sticker])).toBe(fault)
})

test('a pasted file is offered with its fault, and a document not at all', () => {
  expect(checkPasted(png)).toEqual({ error: '' })
  expect(checkPasted(file('video/mp4', 120 * MIB))).toEqual({ error: '只支持mp4，最大不超过100M' })
  expect(checkPasted(file('application/pdf'))).toBeUndefined()
})
