/*
 * Lists live rooms for a sub-channel page by page, finds categories by part of their name, and
 * serves the streamers' pictures. The two lists need a signed-in caller, and the rooms are shown
 * only to those who may view the sub-channel. A stored room goes through describe to get the short
 * keys of the answer; it is declared below the routes, which works because handlers run only once
 * main has finished.
 */
import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { listedIn, liveCategories } from '../listed-live-rooms'
import { avatarOf, bannerOf } from '../pictures'
import { findSubChannel, mustView } from '../rights'
import { anyone } from '../signed-requests'
import type { ListedLiveRoom } from '../state'
import { pictureAddress } from './pictures'

const PAGE_SIZE = 20

const Place = v.object({ subChannelId: Id, page: Id })
const Search = v.object({ c2name: v.optional(v.string(), '') })

/** Live rooms of the streaming platform, as sub-channels list them. */
export const liveRooms: Feature = {
  main(host, { addresses, pictures, state }) {
    host.get('/gapi/rkc/directory/liveChannel/:subChannelId/:page', (request) => {
      const uid = signedInCaller(state, request)
      const { subChannelId, page } = checkFields(Place, request.params)
      const subChannel = findSubChannel(state, subChannelId)
      mustView(state, uid, subChannel)
      const rooms = listedIn(state, subChannel)
      // With 45 rooms pgcnt is 3; page 3 asks for the positions 40 to 59 and so returns the last
      // 5.
      const { msg, data } = success({
        pgcnt: Math.ceil(rooms.length / PAGE_SIZE),
        rl: rooms.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE).map(describe),
      })
      // This route answers with a code 0 of its own, taking only msg and data from the usual
      // envelope.
      return { code: 0, msg, data }
    })

    host.get('/japi/weblist/api/fuzzyC2Info', (request) => {
      signedInCaller(state, request)
      const { c2name } = checkFields(Search, request.query)
      const found = liveCategories(state).filter(({ name }) => name.includes(c2name))
      return success(found.map(({ id, name }) => ({ cid2: id, cname2: name })))
    })

    // Streamers have their pictures there, under their own names.
    host.get<{ Params: { id: string } }>(
      '/upload/:id(^\\d+)_small.jpg',
      anyone,
      async ({ params }, reply) =>
        reply.type('image/png').send(await pictures.read(avatarOf(Number(params.id)))),
    )

    // A room without certification gets type 0 and an empty text, so authInfo is there for each
    // room.
    const describe = ({ id, certification, ...room }: ListedLiveRoom) => ({
      rid: id,
      type: 1,
      rs16: pictureAddress(addresses, bannerOf(id)),
      rn: room.title,
      c2name: room.category,
      nn: room.streamer,
      ol: room.popularity,
      av: String(id),
      authInfo: { type: certification?.type ?? 0, desc: certification?.text ?? '' },
    })
  },
}
