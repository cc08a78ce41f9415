import { EventEmitter } from 'node:events'
import type { WebContents } from './web-contents'
import type { WebFrameMain } from './web-frame'

type Handler = (event: Electron.IpcMainInvokeEvent, ...values: never[]) => unknown

const handlers = new Map<string, Handler>()

class IpcMain extends EventEmitter {
  handle(channel: string, handler: Handler): void {
    if (handlers.has(channel)) {
      throw new Error(`Attempted to register a second handler for '${channel}'`)
    }
    handlers.set(channel, handler)
  }

  handleOnce(channel: string, handler: Handler): void {
    this.handle(channel, (event, ...values) => {
      handlers.delete(channel)
      return handler(event, ...values)
    })
  }

  removeHandler(channel: string): void {
    handlers.delete(channel)
  }
}

export const ipcMain = new IpcMain()

export async function answerCall(
  sender: WebContents,
  senderFrame: WebFrameMain,
  channel: string,
  values: unknown[],
): Promise<unknown> {
  const handler = handlers.get(channel)
  if (!handler) throw new Error(`No handler registered for '${channel}'`)
  const event = { type: 'frame', sender, senderFrame, processId: 0, frameId: senderFrame.routingId }
  return handler(event as never, ...(values as never[]))
}

export function receiveMessage(
  sender: WebContents,
  senderFrame: WebFrameMain,
  channel: string,
  values: unknown[],
): void {
  const event = {
    type: 'frame',
    sender,
    senderFrame,
    processId: 0,
    frameId: senderFrame.routingId,
    ports: [],
    reply: (replyChannel: string, ...reply: unknown[]) => sender.send(replyChannel, ...reply),
  }
  ipcMain.emit(channel, event, ...values)
}
