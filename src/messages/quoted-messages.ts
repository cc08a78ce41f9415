import { useEffect, useState } from 'react'
import { useService } from '../services/service-look-up'
import { StreamServices } from '../services/streams'
import { messageListPort } from './message-list-port'

/** Whether a quoted message has been taken back, before or while the quote is shown. */
export function useIsQuoteRevoked(sequence: number): boolean {
  const [isRevoked, setRevoked] = useState(false)
  const streams = useService(StreamServices)
  useEffect(() => {
    if (!(sequence > 0)) return
    const subscription = streams.subscribe(`REVOKE_MESSAGE_SUB-${sequence}`, () => setRevoked(true))
    messageListPort.findMessage(sequence).then((message) => {
      if (message?.isRevoked) setRevoked(true)
    })
    return () => subscription.unsubscribe()
  }, [sequence, streams])
  return isRevoked
}
