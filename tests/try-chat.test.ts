import { lin, xia, ye } from '../local/platform/seed'
import { signIn } from './harness/sign-in'
import { test } from './harness/test'

const ROOM = 7100003
test('try', async ({ platform, app }) => {
  const MIN = 60_000
  const now = Date.now()
  const posts = Array.from({ length: 300 }, (_, i) => ({
    uid: [lin, xia, xia, ye, ye, ye][Math.floor(i / 2) % 6] as number,
    text: i % 7 === 0 ? `第${i}条，周六的四人局还差一位，想来的在这里说一声，晚到十分钟也没关系，规则可以现场边玩边学。`.repeat(1 + (i % 3)) : `第${i}条`,
    time: now - (300 - i) * MIN / 2,
    ...(i % 23 === 5 && { customData: { messageReply: { seq: i, summary: '算我一个，我可能晚到十分钟。', nickName: '夏天的汽水', msgType: 1 } } }),
  }))
  await platform.control.postMessages(ROOM, posts)
  const page = await signIn(app, platform, lin)
  page.on('console', (m) => console.log(m.type(), m.text().slice(0, 300)))
  page.on('pageerror', (e) => console.log('ERR', e.stack))
  await page.evaluate((room) => { location.hash = `#/channel/6100001/${room}` }, ROOM)
  await page.locator('#MessageList [data-id]').first().waitFor({ timeout: 20000 })
  await new Promise((r) => setTimeout(r, 1000))
  const watch = (top: number) => page.evaluate(async (top) => {
    const list = document.getElementById('MessageList') as HTMLElement
    const rows = () => [...list.querySelectorAll<HTMLElement>('[data-id]')]
    const bottom = top < 0
    list.scrollTop = bottom ? list.scrollHeight + top + 1 : top
    const frame = () => new Promise((r) => requestAnimationFrame(() => { const c = new MessageChannel(); c.port1.onmessage = () => r(0); c.port2.postMessage(0) }))
    await frame()
    const edge = list.getBoundingClientRect().top
    const seen = rows().find((r) => r.getBoundingClientRect().bottom > edge) as HTMLElement
    const before = { first: rows()[0]?.id, last: rows().at(-1)?.id }
    let last = seen.getBoundingClientRect().top
    const moves = []
    for (let i = 0; i < 40; i++) {
      await frame()
      const now = seen.getBoundingClientRect().top
      if (Math.abs(now - last) > 0.01) moves.push([i, now - last])
      last = now
    }
    return JSON.stringify({ seen: seen.id, connected: seen.isConnected, before, after: { first: rows()[0]?.id, last: rows().at(-1)?.id }, moves, top: list.scrollTop })
  }, top)
  for (const top of [200, 0, 0, 150, 0, 50, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0]) console.log(top, await watch(top))
  await page.screenshot({ path: '/tmp/shots/top.png' })
  for (const top of [-200, -1, -1, -150, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1]) console.log(top, await watch(top))
  await page.screenshot({ path: '/tmp/shots/end.png' })
}, 120_000)
