import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findSubChannel, mustView } from '../rights'

const Room = { secondChannelId: Id }
const Cards = v.object({ ...Room, customMessageMapJson: v.pipe(v.string(), v.parseJson()) })

/** What clients ask about the cards of a page. There are none yet. */
export const messageStates: Feature = {
  pc(host, { state }) {
    const mustRead = (request: FastifyRequest, secondChannelId: number) =>
      mustView(state, signedInCaller(state, request), findSubChannel(state, secondChannelId))

    host.post('/japi/channel/pc/customMessage/batchInfo', (request) => {
      mustRead(request, checkFields(Cards, request.body).secondChannelId)
      return success({ customMessageMap: {} })
    })
  },
}
