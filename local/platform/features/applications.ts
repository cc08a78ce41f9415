/*
 * Lets managers list the applications to join their channel and pass or refuse them. Both
 * decisions run through `decide`, which checks the manager's right, finds the application and
 * records the outcome in the state; only then does the route add the member or, if asked to,
 * exclude the applicant. An application can be decided once, since a decided one is no longer
 * pending.
 */
import type { FastifyRequest } from 'fastify'
import * as v from 'valibot'
import { BlacklistOperationSource } from '#common/bans'
import { exclude } from '../channel-exclusions'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id, Switch } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { isExpired, isPending } from '../join-applications'
import { addMember } from '../membership'
import { findFirstChannel, mustManage } from '../rights'
import type { Application, FirstChannel } from '../state'
import { pictureAddress } from './pictures'

const PATH = '/japi/channel/pc/accessApply/apply'
/**
 * What answers carry in `applyStatus`. The query's field of that name is another scale: there '1'
 * asks for pending applications only and '0' for all.
 */
const STATUS = { pending: 1, passed: 2, refused: 3 }

const Channel = v.object({ firstChannelId: Id })
const Page = v.object({
  ...Channel.entries,
  applyStatus: v.picklist(['0', '1']),
  pageIndex: Id,
  pageSize: Id,
})
const Decision = v.object({ ...Channel.entries, applyId: Id, uid: Id })
const Refusing = v.object({ refuseMsg: v.optional(v.string()), addToBlacklist: Switch })

/** Managers decide who joins a channel that reviews its new members. */
export const applications: Feature = {
  pc(host, platform) {
    const { addresses, state } = platform

    // Applications keep milliseconds, clients get whole seconds: 5999 becomes 5. If the account is
    // gone, its fields are undefined and drop out of the JSON.
    function describe({ id, uid, message, createdAt, decision }: Application) {
      const account = state.accounts[uid]
      return {
        applyId: id,
        uid,
        userHashId: account?.hashUid,
        userName: account?.nickname,
        userAvator: account && pictureAddress(addresses, account.avatar),
        applyTime: Math.floor(createdAt / 1000),
        applyMsg: message,
        applyStatus: decision
          ? decision.isPassed
            ? STATUS.passed
            : STATUS.refused
          : STATUS.pending,
        applyExpired: isExpired({ createdAt, decision }),
        opUserName: decision && state.accounts[decision.by]?.nickname,
      }
    }

    host.get(`${PATH}/query`, (request) => {
      const fields = checkFields(Page, request.query)
      const { firstChannelId, applyStatus, pageIndex, pageSize: size } = fields
      mustManage(state, request, firstChannelId)
      const all = findFirstChannel(state, firstChannelId).applications ?? []
      // Last stored first. `toReversed` copies, so the list in the state keeps its order.
      const found = (applyStatus === '1' ? all.filter(isPending) : all).toReversed()
      // Pages count from 1: page 2 of size 20 takes positions 20 to 39. Beyond the end the page is
      // empty, while `total` still counts everything found.
      const page = found.slice((pageIndex - 1) * size, pageIndex * size)
      return success({ records: page.map(describe), total: found.length, size })
    })

    host.post(`${PATH}/pass`, (request) => {
      const { channel, application } = decide(request, true)
      addMember(platform, channel.id, application.uid)
      return success()
    })

    host.post(`${PATH}/refuse`, (request) => {
      // Read before `decide`, so that a malformed body is turned down while the application is
      // still undecided.
      const { addToBlacklist } = checkFields(Refusing, request.body)
      const { channel, application } = decide(request, false)
      if (addToBlacklist) {
        const { uid, decision } = application
        const source = BlacklistOperationSource.MANAGER_OPERATION
        // `decide` has just set the decision on this same object, so `by` is the manager who
        // refused; the 0 only satisfies the type.
        exclude(platform, channel, { uid, by: decision?.by ?? 0, source })
      }
      return success()
    })

    function decide(
      request: FastifyRequest,
      isPassed: boolean,
    ): { channel: FirstChannel; application: Application } {
      const { firstChannelId, applyId, uid } = checkFields(Decision, request.body)
      const by = mustManage(state, request, firstChannelId)
      const channel = findFirstChannel(state, firstChannelId)
      const application = channel.applications?.find((each) => each.id === applyId)
      // Covers an unknown `applyId` too, where undefined differs from the uid. The pair must
      // match, so an id alone can't decide somebody else's application.
      if (application?.uid !== uid) throw new Refusal(BAD_REQUEST, '申请不存在')
      if (!isPending(application)) throw new Refusal(BAD_REQUEST, '该申请已被处理或已过期')
      // Written into the stored application itself, which makes a second call fail the check
      // above.
      application.decision = { isPassed, by }
      return { channel, application }
    }
  },
}
