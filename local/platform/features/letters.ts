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
    addEventListener('message', ({ source, data }) => {
      if (source !== parent || data?.type !== 'getToken') return
      document.querySelector('main').textContent = '还没有私信'
      tell({ type: 'sendToclientLeft', data: { num: 0 } })
    })
    tell({ type: 'initLetter' })
  </script>
</html>`

export const letters: Feature = {
  pc(host) {
    host.get('/H5/chat/index', anyone, (_request, reply) =>
      reply.type('text/html; charset=utf-8').send(page),
    )
  },
}
