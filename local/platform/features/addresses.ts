/*
 * Serves what `accessTo` makes of the platform, under a path that ordered faults skip.
 */
import { accessTo } from '../access'
import type { Feature } from '../hosts'

export const addresses: Feature = {
  main(host, platform) {
    host.get('/local/addresses', () => accessTo(platform))
  },
}
