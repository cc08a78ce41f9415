import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findSubChannel, mustView } from '../rights'

const Room = { secondChannelId: Id }
const Reactions = v.object({ ...Room, msgSeq: v.string() })
const Cards = v.object({ ...Room, customMessageMapJson: v.pipe(v.string(), v.parseJson()) })

/** What clients ask about the messages of a page. Nobody has reacted yet, and there are no cards. */
export const messageStates: Feature = {
  pc(host, { state }) {
    const mustRead = (request: FastifyRequest, secondChannelId: number) =>
      mustView(state, signedInCaller(state, request), findSubChannel(state, secondChannelId))

    host.get('/japi/channel/pc/reaction/new/declareEmoticon/userSelectList', (request) => {
      mustRead(request, checkFields(Reactions, request.query).secondChannelId)
      return success({})
    })
    host.post('/japi/channel/pc/customMessage/batchInfo', (request) => {
      mustRead(request, checkFields(Cards, request.body).secondChannelId)
      return success({ customMessageMap: {} })
    })
  },
}
