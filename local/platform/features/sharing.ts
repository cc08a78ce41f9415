/*
 * Makes links to a channel or one of its rooms, and serves the page that they open. The pc handler
 * writes the numbers into the query as `fid` and `sid`, and the main host reads them back from
 * there. Making a link takes a signed-in caller, but the page is open to anyone.
 */
import { escape as escapeHtml } from 'es-toolkit'
import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { sendPage } from '../pages/page'
import { findFirstChannel, findSubChannel, mustView, rightsIn } from '../rights'
import { anyone } from '../signed-requests'

const Place = v.object({ firstChannelId: Id, secondChannelId: v.optional(Id) })
const Shared = v.object({ fid: Id, sid: v.optional(Id) })

/**
 * Passed as the uid of a reader who is not signed in, to ask what a stranger may see.
 */
const NOBODY = 0

/** Links that bring friends into a channel, and the page behind them. */
export const sharing: Feature = {
  pc(host, { addresses, state }) {
    host.post('/japi/channel/pc/share/baseInfo', (request) => {
      const uid = signedInCaller(state, request)
      const { firstChannelId, secondChannelId } = checkFields(Place, request.body)
      // Called only for its refusal when the channel is not found.
      findFirstChannel(state, firstChannelId)
      // Nobody can make a link to a room that he may not view himself.
      if (secondChannelId) mustView(state, uid, findSubChannel(state, secondChannelId))
      const query = new URLSearchParams({ fid: `${firstChannelId}` })
      if (secondChannelId) query.set('sid', `${secondChannelId}`)
      return success({ h5Url: `${addresses.main}/pages/channel-share?${query}` })
    })
  },
  main(host, { state }) {
    for (const path of ['/pages/channel-share', '/pages/voice-channel-share']) {
      host.get(path, anyone, (request, reply) => {
        const { fid, sid } = checkFields(Shared, request.query)
        const { name } = findFirstChannel(state, fid)
        const room = sid === undefined ? undefined : findSubChannel(state, sid)
        const isPublic = room && rightsIn(state, NOBODY, room).mayView
        // The name of a room that strangers may not view stays off the page, which then says
        // "here" just as for a link without a room.
        const place = isPublic ? `“${room.name}”` : '这里'
        const text = `<p>打开Zerva频道，朋友们在${escapeHtml(place)}等你。</p>`
        return sendPage(reply, escapeHtml(name), text, 'narrow')
      })
    }
  },
}
