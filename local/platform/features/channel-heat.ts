/*
 * Shows where a channel's heat comes from, once as an HTML page for anyone and once as data for
 * signed-in clients. Both read the heat tasks of the first-level channel and use the same test for
 * a finished task, so page and data agree on which rewards count. A channel without heat has no
 * tasks and gives an empty result, not an error.
 */
import { escape as escapeHtml } from 'es-toolkit'
import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { sendPage } from '../pages/page'
import { findFirstChannel } from '../rights'
import { anyone } from '../signed-requests'
import type { HeatTask } from '../state'

const isDone = ({ current, total }: HeatTask) => current >= total

/** What gives a channel its heat. */
export const channelHeat: Feature = {
  main(host, { state }) {
    host.get('/pages/anchor-hot-award', anyone, (request, reply) => {
      const { fid } = checkFields(v.object({ fid: Id }), request.query)
      const { name, heat } = findFirstChannel(state, fid)
      // Task and channel names are escaped because they go straight into HTML.
      const rewards = (heat?.tasks ?? [])
        .filter(isDone)
        .map((task) => `<li>${escapeHtml(task.name)}：+${task.reward}</li>`)
      const list = rewards.length > 0 ? `<ul>${rewards.join('')}</ul>` : '<p>还没有热度奖励</p>'
      return sendPage(reply, `${escapeHtml(name)}的热度`, list, 'framed')
    })
  },

  pc(host, { state }) {
    host.get('/japi/channel/pc/channelCarnival/getAnchorHotTask', (request) => {
      // The uid isn't needed here; the call is made for its sign-in check.
      signedInCaller(state, request)
      const { firstChannelId } = checkFields(v.object({ firstChannelId: Id }), request.query)
      const { heat } = findFirstChannel(state, firstChannelId)
      const tasks = heat?.tasks ?? []
      // Only finished tasks add to the sum: rewards of 10 (finished) and 20 (5 of 8 done) give 10.
      // The Set keeps one title for each group, in the order in which the groups first appear.
      return success({
        awardHotFlow: tasks.reduce((sum, task) => sum + (isDone(task) ? task.reward : 0), 0),
        taskGroupList: [...new Set(tasks.map(({ group }) => group))].map((title) => ({
          title,
          taskList: tasks
            .filter(({ group }) => group === title)
            .map((task) => ({
              taskName: task.name,
              taskStatus: Number(isDone(task)),
              condCurrent: task.current,
              condTotal: task.total,
              taskHotReward: task.reward,
              taskHotDays: `${task.days}天`,
            })),
        })),
      })
    })
  },
}
