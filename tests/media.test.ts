import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { lin } from '../local/platform/seeds/people'
import { test } from './harness/test'

const CHANNEL = 6100002
const SNAPSHOTS = 7200001

async function openSnapshots(page: Page) {
  await page.evaluate((path) => {
    location.hash = path
  }, `#/channel/${CHANNEL}/${SNAPSHOTS}`)
  await page.locator('#MessageList [data-id]').last().waitFor()
}

const boxes = (page: Page) =>
  page.locator('#MessageList [aria-label="查看图片"] > :first-child').evaluateAll((frames) =>
    frames.map((frame) => {
      const { width, height } = frame.getBoundingClientRect()
      return [Math.round(width), Math.round(height)]
    }),
  )

test('pictures have their size before they have come, and nothing moves when they do', async ({
  platform,
  signIn,
}) => {
  const page = await signIn(lin)
  const answer = await platform.control.hold('/picture')
  await openSnapshots(page)
  const before = await boxes(page)
  expect(before.slice(0, 3)).toEqual([
    [434, 217],
    [420, 280],
    [60, 40],
  ])
  await answer()
  // A phone's photo is the only one that its sender describes as it lies in the file.
  await vi.waitFor(async () => expect((await boxes(page))[4]).toEqual([210, 280]))
  expect((await boxes(page)).with(4, before[4] ?? [])).toEqual(before)
})
