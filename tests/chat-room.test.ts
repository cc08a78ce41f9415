import type { Page } from 'playwright-core'
import { expect, vi } from 'vitest'
import { messageIdOf } from '../local/platform/im/ids'
import { lin, xia, ye } from '../local/platform/seeds/people'
import type { Platform } from './harness/platform'
import { signIn } from './harness/sign-in'
import { test } from './harness/test'

const CHANNEL = 6100001
const HALL = 7100002
const MEETING = 7100003
const LAST = 600

async function enterRoom(page: Page, room: number) {
  await page.evaluate((path) => (location.hash = path), `#/channel/${CHANNEL}/${room}`)
  await page.locator('#MessageList').waitFor()
}

/** The sequences of all rows, as they stand in the list. */
const sequencesIn = (page: Page) =>
  page
    .locator('#MessageList [id^="seq-"]')
    .evaluateAll((rows) => rows.map(({ id }) => Number(id.slice('seq-'.length))))

/** Pixels from the end of the list. */
const distance = (page: Page) =>
  page
    .locator('#MessageList')
    .evaluate((list) => list.scrollHeight - list.scrollTop - list.clientHeight)

const write = (platform: Platform, room: number, texts: string[]) =>
  platform.control.postMessages(
    room,
    texts.map((text) => ({ uid: ye, text })),
  )

const texts = (count: number) => Array.from({ length: count }, (_, place) => `第${place + 1}条`)

test('a room opens at its newest message and stays there', async ({ platform, app }) => {
  const page = await signIn(app, platform, lin)
  await enterRoom(page, MEETING)
  await vi.waitFor(async () => expect((await sequencesIn(page)).at(-1)).toBe(LAST))
  expect(await distance(page)).toBeLessThan(1)

  await write(platform, MEETING, texts(10))
  await vi.waitFor(async () => expect((await sequencesIn(page)).at(-1)).toBe(LAST + 10))
  expect(await distance(page)).toBeLessThan(1)
  const row = page.locator(`#seq-${LAST + 10}`)
  expect(await row.getAttribute('data-id')).toBe(messageIdOf(MEETING, LAST + 10))
  expect(await row.getAttribute('data-time')).toMatch(/^\d\d:\d\d:\d\d$/)

  await enterRoom(page, HALL)
  await vi.waitFor(async () => expect(await sequencesIn(page)).toEqual([1, 2, 3, 4, 5]))
  expect(await page.locator('#MessageList').getByRole('status').count()).toBe(0)
})
