/*
 * Serves the page of private letters and the lookup of a receiver's name that it makes. The page
 * talks to its parent by messages: it announces itself with initLetter, answers getToken with a
 * count of 0, fetches the nickname on showChatDetail, and sends closeLetter on the button or
 * Escape. Messages from any other window are dropped. No letters are stored or sent here; the page
 * only changes the text it shows.
 */
import * as v from 'valibot'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { anyone } from '../signed-requests'

/** The page of private letters, which a client frames. It learns from its frame who reads them. */
const page = `<!doctype html>
<html lang="zh-CN">
  <meta charset="utf-8" />
  <title>私信</title>
  <style>
    body { display: flex; flex-direction: column; height: 100vh; margin: 0; background: #23262b;
      color: #e4e7eb; font: 14px/1.5 system-ui, sans-serif; }
    header { display: flex; justify-content: space-between; padding: 12px 16px;
      border-bottom: 1px solid rgb(255 255 255 / 8%); font-weight: 600; }
    main { flex: 1; display: grid; place-items: center; color: #949ba7; }
    button { border: 0; background: none; color: inherit; font: inherit; cursor: pointer; }
  </style>
  <header>私信<button type="button" aria-label="关闭">✕</button></header>
  <main>正在打开…</main>
  <script>
    const tell = (message) => parent.postMessage(message, '*')
    const close = () => tell({ type: 'closeLetter' })
    document.querySelector('button').onclick = close
    addEventListener('keydown', ({ key }) => key === 'Escape' && close())
    const say = (text) => { document.querySelector('main').textContent = text }
    addEventListener('message', async ({ source, data }) => {
      if (source !== parent) return
      if (data?.type === 'getToken') {
        say('还没有私信')
        tell({ type: 'sendToclientLeft', data: { num: 0 } })
      }
      if (data?.type === 'showChatDetail') {
        const answer = await fetch('/H5/chat/receiver?uid=' + encodeURIComponent(data.data.uid))
        say('给' + (await answer.text()) + '写第一封私信')
      }
    })
    tell({ type: 'initLetter' })
  </script>
</html>`

const Receiver = v.object({ uid: Id })

export const letters: Feature = {
  pc(host, { state }) {
    host.get('/H5/chat/receiver', anyone, (request) => {
      const { uid } = checkFields(Receiver, request.query)
      // An unknown uid gives empty text rather than a refusal, and the page puts whatever comes
      // back into its sentence. It does so through textContent, so a nickname with angle brackets
      // stays plain text.
      return state.accounts[uid]?.nickname ?? ''
    })
    host.get('/H5/chat/index', anyone, (_request, reply) =>
      reply.type('text/html; charset=utf-8').send(page),
    )
  },
}
