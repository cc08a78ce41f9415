import { randomUUID } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { announce, hasDesktop, type RunningTool, runTool } from './desktop-tools.ts'
import { createEvent } from './event.ts'

export class Notification
  extends EventEmitter
  implements
    Pick<
      Electron.Notification,
      | 'id'
      | 'title'
      | 'subtitle'
      | 'body'
      | 'silent'
      | 'actions'
      | 'hasReply'
      | 'replyPlaceholder'
      | 'timeoutType'
      | 'urgency'
      | 'show'
      | 'close'
    >
{
  readonly id: string
  title: string
  subtitle: string
  body: string
  silent: boolean
  icon: Electron.NotificationConstructorOptions['icon']
  actions: Electron.NotificationAction[]
  hasReply: boolean
  replyPlaceholder: string
  timeoutType: 'default' | 'never'
  urgency: 'normal' | 'critical' | 'low'

  constructor(options: Electron.NotificationConstructorOptions = {}) {
    super()
    this.id = options.id || randomUUID()
    this.title = options.title ?? ''
    this.subtitle = options.subtitle ?? ''
    this.body = options.body ?? ''
    this.silent = options.silent ?? false
    this.icon = options.icon
    this.actions = options.actions ?? []
    this.hasReply = options.hasReply ?? false
    this.replyPlaceholder = options.replyPlaceholder ?? ''
    this.timeoutType = options.timeoutType ?? 'default'
    this.urgency = options.urgency ?? 'normal'
  }

  static isSupported(): boolean {
    return true
  }

  show(): void {
    findShown(this)?.remove()
    shownNotifications.push(new ShownNotification(this))
    // The system shows a notice later, so a listener added after this call still hears of it.
    process.nextTick(() => this.emit('show', createEvent()))
  }

  close(): void {
    if (!findShown(this)?.remove()) return
    process.nextTick(() => this.emit('close', createEvent({ reason: 'applicationHidden' })))
  }
}

/** Desktops read a notice's body as markup, and its text may come from anyone. */
function escapeMarkup(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')
}

/** A notice on the screen, with what a person can do to it. Each of these takes it away. */
export class ShownNotification {
  readonly notification: Notification
  readonly #tool: RunningTool | null

  constructor(notification: Notification) {
    this.notification = notification
    // Without a session bus notify-send would wait for ever and show nothing.
    const canShow = hasDesktop() && process.env.DBUS_SESSION_BUS_ADDRESS
    this.#tool = canShow ? this.#showOnDesktop() : null
    if (!this.#tool) announce(`Notice: ${notification.title}`)
  }

  click(): void {
    this.#end(() => this.notification.emit('click', createEvent()))
  }

  close(): void {
    this.#end(() => {})
  }

  act(actionIndex: number): void {
    if (!this.notification.actions[actionIndex]) {
      throw new Error(`The notice has no action ${actionIndex}`)
    }
    this.#end(() => {
      const event = createEvent({ actionIndex, selectionIndex: -1 })
      this.notification.emit('action', event, actionIndex, -1)
    })
  }

  reply(reply: string): void {
    if (!this.notification.hasReply) throw new Error('The notice takes no reply')
    this.#end(() => this.notification.emit('reply', createEvent({ reply }), reply))
  }

  /** Takes the notice away without telling anyone; false where it was gone. */
  remove(): boolean {
    const at = shownNotifications.indexOf(this)
    if (at < 0) return false
    shownNotifications.splice(at, 1)
    this.#tool?.stop()
    return true
  }

  #end(announceAnswer: () => void): void {
    if (!this.remove()) throw new Error('The notice is not shown any more')
    announceAnswer()
    this.notification.emit('close', createEvent({ reason: 'userCanceled' }))
  }

  #showOnDesktop(): RunningTool {
    const { title, body, urgency } = this.notification
    const tool = runTool('notify-send', [
      '--wait',
      '--action=default=Open',
      `--urgency=${urgency}`,
      '--',
      title || ' ',
      escapeMarkup(body),
    ])
    tool.finished.then(
      ({ code, output }) => {
        if (!shownNotifications.includes(this)) return
        if (output.toString().trim() === 'default') this.click()
        else if (code === 0) this.close()
        else announce(`Notice: ${title}`)
      },
      () => announce(`Notice: ${title}`),
    )
    return tool
  }
}

/** The notices on the screen, the oldest first. */
export const shownNotifications: ShownNotification[] = []

function findShown(notification: Notification): ShownNotification | undefined {
  return shownNotifications.find((shown) => shown.notification === notification)
}
