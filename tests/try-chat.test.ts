import { lin, xia } from '../local/platform/seeds/people'
import { signIn } from './harness/sign-in'
import { test } from './harness/test'

const ROOM = 7100003
const wait = (ms: number) => new Promise((r) => setTimeout(r, ms))
test('try', async ({ platform, app }) => {
  const page = await signIn(app, platform, lin)
  page.on('console', (m) => m.type() !== 'debug' && console.log(m.type(), m.text().slice(0, 300)))
  page.on('pageerror', (e) => console.log('ERR', e.stack))
  await page.evaluate((room) => { location.hash = `#/channel/6100001/${room}` }, ROOM)
  await page.locator('#MessageList [data-id]').first().waitFor({ timeout: 20000 })
  await wait(1000)
  await page.screenshot({ path: '/tmp/shots/1.png' })
  await page.evaluate(() => { (document.getElementById('MessageList') as HTMLElement).scrollTop = 0 })
  await wait(700)
  await page.mouse.move(700, 300)
  await page.screenshot({ path: '/tmp/shots/2.png' })
  await page.getByRole('button', { name: '点击关闭消息通知' }).or(page.getByRole('button', { name: '点击开启消息通知' })).click()
  await wait(600)
  await page.screenshot({ path: '/tmp/shots/3.png' })
  const visitor = await signIn(app, platform, 30010015)
  await visitor.evaluate((room) => { location.hash = `#/channel/6100001/${room}` }, ROOM)
  await wait(2500)
  await page.screenshot({ path: '/tmp/shots/4.png' })
}, 120_000)
