/*
 * Answers with the server's clock in whole seconds, wrapped by success and again beside it as
 * date.
 */
import { success } from '../envelope'
import type { Feature } from '../hosts'
import { unsigned } from '../signed-requests'

export const timestamp: Feature = {
  main(host) {
    host.get('/api/v1/timestamp', unsigned, () => {
      const seconds = Math.floor(Date.now() / 1000)
      return { ...success(seconds), date: seconds }
    })
  },
}
