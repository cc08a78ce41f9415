import type { BusMessages } from '#common/ipc/window-bus'
import { broadcast } from '../window-bus/window-broadcast'
import type { BaseWindow } from './base-window'

export type Outcome<Type extends keyof BusMessages> = {
  [T in Type]: { type: T; payload: BusMessages[T] }
}[Type]

/**
 * How a person's task in an open window ends: with the first of these messages from its page, or
 * with nothing when the window is closed before. The close of an earlier showing may still be on
 * its way and doesn't count.
 */
export function whenDone<Type extends keyof BusMessages>(
  window: BaseWindow,
  ...types: Type[]
): Promise<Outcome<Type> | undefined> {
  const { showing } = window
  if (window.destoryed) return Promise.resolve(undefined)
  return new Promise((resolve) => {
    const end = (outcome?: Outcome<Type>) => {
      for (const message of messages) message.off()
      window.off('onCloseOrHide', onCloseOrHide)
      resolve(outcome)
    }
    const onCloseOrHide = (ended: number) => {
      if (ended >= showing) end()
    }
    const messages = types.map((type) =>
      broadcast.on(window.webContents, type, (payload) => end({ type, payload } as Outcome<Type>)),
    )
    window.on('onCloseOrHide', onCloseOrHide)
  })
}
