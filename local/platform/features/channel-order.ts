/*
 * Takes a new arrangement of a channel's groups and rooms from a manager, stores it and tells the
 * channel. The whole order is checked against the current layout before anything is changed, so a
 * refused request leaves the layout as it was.
 */
import { uniq, without } from 'es-toolkit'
import * as v from 'valibot'
import { EnumBizType } from '#common/biz-types'
import { groupNumber, groupsIn } from '../channel-layout'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id, listOf } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { findFirstChannel, mustManage } from '../rights'

const Order = v.object({
  firstChannelId: Id,
  groupList: listOf(
    v.object({
      groupId: v.number(),
      secondChannelList: v.array(v.object({ secondChannelId: v.number() })),
    }),
  ),
})

/** Managers arrange the groups of their channel and the rooms in them. */
export const channelOrder: Feature = {
  pc(host, { chat, state }) {
    host.post('/japi/channel/pc/group/rank/edit', (request) => {
      const { firstChannelId, groupList } = checkFields(Order, request.body)
      mustManage(state, request, firstChannelId)
      const channel = findFirstChannel(state, firstChannelId)
      const groups = groupsIn(state, firstChannelId)
      const held = groups.flatMap(({ subChannelIds }) => subChannelIds)
      const order = groupList.map(({ groupId, secondChannelList }) => {
        const group = groups.find((each) => groupNumber(each) === groupId)
        const rooms = secondChannelList.map(({ secondChannelId }) => secondChannelId)
        // Any room that no group of this channel holds, or an unknown group, means the sender's
        // list is out of date.
        if (!group || without(rooms, ...held).length > 0) {
          throw new Refusal(BAD_REQUEST, '频道列表已变更，请重试')
        }
        return { group, rooms }
      })
      const placed = order.flatMap(({ rooms }) => rooms)
      // A room named twice would end up standing in two places.
      if (uniq(placed).length < placed.length) throw new Refusal(BAD_REQUEST, '子频道重复')

      // What its sender didn't know yet stays where it is.
      for (const group of groups) {
        const rooms = order.find((each) => each.group === group)?.rooms ?? []
        // With [1, 2, 3] held and [3, 1] sent, the group becomes [3, 1, 2]. Taking out all placed
        // rooms, not just this group's, removes a moved room from its old group.
        group.subChannelIds = [...rooms, ...without(group.subChannelIds, ...placed)]
      }
      // Groups that were sent come first; uniq keeps the first mention, so the others follow in
      // their old order.
      channel.groupIds = uniq([...order.map(({ group }) => group.id), ...channel.groupIds])
      chat.notify({ firstChannelId }, EnumBizType.GroupRankChange, { firstChannelId })
      return success()
    })
  },
}
