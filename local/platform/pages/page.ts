import type { FastifyReply } from 'fastify'

const style = `
  :root { color-scheme: dark; }
  body { margin: 0; padding: 48px 16px; background: #141618; color: #e4e7eb;
    font: 15px/1.6 system-ui, "PingFang SC", "Microsoft YaHei", "Noto Sans CJK SC", sans-serif; }
  main { max-width: 560px; margin: auto; padding: 32px; border-radius: 8px; background: #23262b; }
  main.narrow { max-width: 300px; }
  body:has(main.framed) { padding: 0; }
  main.framed { padding: 24px; border-radius: 0; background: none; }
  h1 { margin: 0 0 8px; font-size: 20px; }
  p { margin: 0 0 12px; color: #b0b6c0; }
  p:last-child { margin: 0; }
  li { overflow-wrap: anywhere; }
  label { display: flex; align-items: center; gap: 12px; margin: 0 -8px; padding: 8px;
    border-radius: 6px; cursor: pointer; }
  label:hover { background: rgb(255 255 255 / 6%); }
  label:has(:checked) { background: rgb(143 176 245 / 16%); }
  label img { width: 36px; height: 36px; border-radius: 50%; }
  label input { margin: 0 0 0 auto; accent-color: #8fb0f5; }
  button { width: 100%; height: 40px; margin-top: 12px; border: 0; border-radius: 6px;
    background: rgb(255 255 255 / 10%); color: inherit; font: inherit; cursor: pointer; }
  button.main { margin-top: 24px; background: #4466c8; color: #fff; }
  :focus-visible { outline: 2px solid #8fb0f5; outline-offset: 2px; }`

/** Answers with a page for people. The content is HTML. */
export function sendPage(
  reply: FastifyReply,
  title: string,
  content: string,
  width: 'narrow' | 'wide' | 'framed' = 'wide',
): FastifyReply {
  return reply.type('text/html; charset=utf-8').send(`<!doctype html>
<html lang="zh-CN">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width" />
  <title>${title}</title>
  <style>${style}</style>
  <main class="${width}"><h1>${title}</h1>${content}</main>
</html>`)
}
