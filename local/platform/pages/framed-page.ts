import type { FastifyReply } from 'fastify'
import { sendPage } from './page'

/** Who looks at such a page, asked with the token from its address. */
export const VIEWER_PATH = '/topic/viewer'

export interface FramedPage {
  title: string
  /** What the page tells the window around it as soon as it stands. */
  greeting?: object
  /** What else it can tell, each with the label of its button. */
  messages: Record<string, object>
}

/**
 * Answers with a page that clients show in a frame. It names the user whose token stands in its
 * address, whether before or behind "#", and lists what the client tells it.
 */
export function sendFramedPage(reply: FastifyReply, page: FramedPage): FastifyReply {
  const { title, greeting, messages } = page
  const buttons = Object.keys(messages).map((label) => `<button type="button">${label}</button>`)
  const content = `
  <p id="viewer">正在打开…</p>
  <div id="buttons" hidden>${buttons.join('')}</div>
  <ol id="heard"></ol>
  <script>
    const greeting = ${inScript(greeting ?? null)}
    const messages = ${inScript(Object.values(messages))}
    ${script}
  </script>`
  // The browser would keep the address with the page, and the token with that.
  return sendPage(reply.header('Cache-Control', 'no-store'), title, content, 'framed')
}

const inScript = (value: unknown) => JSON.stringify(value).replaceAll('<', '\\u003c')

const script = `
    const find = (id) => document.getElementById(id)
    const tell = (message) => parent.postMessage(message, '*')
    const fields = [location.search, location.hash].map((part) => part.replace(/^[^?]*\\?/, ''))
    const token = new URLSearchParams(fields.join('&')).get('token')

    let rooms = {}

    const describe = (value, name) =>
      value && typeof value === 'object'
        ? Object.entries(value).flatMap(([key, part]) => describe(part, key))
        : [name + '：' + (name === 'secondChannelId' ? rooms[value] + ' ' : '') + value]
    addEventListener('message', ({ source, data }) => {
      if (source !== parent) return
      const line = document.createElement('li')
      line.textContent = describe(data, '').join('，')
      find('heard').prepend(line)
    })
    for (const [index, button] of find('buttons').childNodes.entries()) {
      button.onclick = () => tell(messages[index])
    }
    async function nameViewer() {
      if (!token) return '访客'
      const answer = await fetch('${VIEWER_PATH}', { headers: { token } })
      const { error, msg, data } = await answer.json()
      if (error) throw new Error(msg)
      rooms = data.rooms
      return data.nickname
    }
    nameViewer().then(
      (name) => {
        find('viewer').textContent = name + '，你好'
        find('buttons').hidden = false
        if (greeting) tell(greeting)
      },
      ({ message }) => { find('viewer').textContent = message },
    )`
