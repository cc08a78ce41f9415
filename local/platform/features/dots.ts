/*
 * Records the query of each tracking request in the shared `beacons` array and answers with a tiny
 * GIF, as an image request expects.
 */
import * as v from 'valibot'
import { listOf } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { anyone } from '../signed-requests'

const Beacon = v.looseObject({ m: listOf(v.looseObject({ ac: v.string() })), v: v.string() })
const MOST_KEPT = 1000
const EMPTY_PICTURE = Buffer.from('R0lGODlhAQABAAAAACwAAAAAAQABAAA=', 'base64')

/** Keeps the actions that clients report, for tests. */
export const dots: Feature = {
  main(host, { beacons }) {
    host.get('/vorn3/1.gif', anyone, ({ query }, reply) => {
      beacons.push(checkFields(Beacon, query))
      // Drops the oldest beyond 1000: at 1001 one goes. Below that the count is negative, and
      // `splice` removes nothing.
      beacons.splice(0, beacons.length - MOST_KEPT)
      return reply.type('image/gif').send(EMPTY_PICTURE)
    })
  },
}
