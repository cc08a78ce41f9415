/*
 * Lets owners close a channel or call a planned closing off, while a timer has those that are due
 * carried out. The channel's `dissolvedAt` ties this together: applying sets it, cancelling
 * deletes it, and `describeDissolution` turns it into what clients read.
 */
import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { dissolve, dissolveDue } from '../dissolution'
import { NOT_ALLOWED, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findFirstChannel } from '../rights'
import type { FirstChannel } from '../state'

const PATH = '/japi/channel/pc/v3/first'
const MANY = 10
const TIME_TO_THINK = 7 * 24 * 60 * 60 * 1000
const CLOCK = 1000

const Channel = v.object({ firstChannelId: Id })

const STATUS = { normal: 0, scheduled: 1, dissolved: 2 }

/**
 * The state keeps milliseconds and clients get whole seconds, rounded down: 1500 becomes 1. With
 * no date the time is 0.
 */
export const describeDissolution = ({ dissolvedAt }: FirstChannel) => ({
  channelCloseStatus: dissolvedAt ? STATUS.scheduled : STATUS.normal,
  channelDelayCloseTime: Math.floor((dissolvedAt ?? 0) / 1000),
})

/** Owners give up their channels: at once while they are small, else after a while. */
export const dissolving: Feature = {
  pc(host, platform) {
    const { state } = platform
    const clock = setInterval(() => dissolveDue(platform), CLOCK)
    // Without this the timer would outlive the host and keep working on its platform.
    host.addHook('onClose', async () => clearInterval(clock))

    host.post(`${PATH}/applyCloseChannel`, (request) => {
      const channel = findOwn(request)
      // With 9 members the channel goes at once; with 10 it is scheduled.
      if (Object.keys(state.members[channel.id] ?? {}).length < MANY) {
        dissolve(platform, channel)
        return success({ channelCloseStatus: STATUS.dissolved, channelDelayCloseTime: 0 })
      }
      // `??=` keeps a date that is already set, so applying again doesn't put the closing off.
      channel.dissolvedAt ??= Date.now() + TIME_TO_THINK
      return success(describeDissolution(channel))
    })

    host.post(`${PATH}/cancelCloseChannel`, (request) => {
      // Succeeds as well when no closing was planned.
      delete findOwn(request).dissolvedAt
      return success()
    })

    function findOwn(request: FastifyRequest): FirstChannel {
      const uid = signedInCaller(state, request)
      const channel = findFirstChannel(state, checkFields(Channel, request.body).firstChannelId)
      if (channel.ownerUid === uid) return channel
      throw new Refusal(NOT_ALLOWED, '只有频道主可以解散频道')
    }
  },
}
