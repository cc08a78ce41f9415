import { type RefObject, useCallback, useEffect, useEffectEvent } from 'react'
import * as v from 'valibot'

/**
 * Speaks with the page in a frame for as long as that shows the site of its address, from where it
 * can lead itself elsewhere. Messages that the schema doesn't know are nobody's. Gives back what tells
 * the page something.
 *
 * Make the address once for each opening: another one, for example with the user's next token, loads
 * the page anew.
 */
export function useFramedPage<Message>(
  frame: RefObject<HTMLIFrameElement | null>,
  address: string,
  schema: v.GenericSchema<unknown, Message>,
  hear: (message: Message) => void,
) {
  const { origin } = new URL(address)
  const receive = useEffectEvent((event: MessageEvent<unknown>) => {
    const page = frame.current?.contentWindow
    if (!page || event.source !== page || event.origin !== origin) return
    const message = v.safeParse(schema, event.data)
    if (message.success) hear(message.output)
  })
  useEffect(() => {
    const listener = (event: MessageEvent<unknown>) => receive(event)
    window.addEventListener('message', listener)
    return () => window.removeEventListener('message', listener)
  }, [])
  return useCallback(
    (message: unknown) => frame.current?.contentWindow?.postMessage(message, origin),
    [frame, origin],
  )
}
