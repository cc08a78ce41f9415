import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { BAD_REQUEST, Refusal, success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { sendFramedPage } from '../pages/framed-page'
import { findSubChannel, mustView } from '../rights'
import { answerAsRobots, describeRobot, robotsIn } from '../robots'
import { anyone } from '../signed-requests'
import type { RobotCommand } from '../state'

const PATH = '/japi/channel/pc/v3/robot/channel/command'

const Room = v.object({ secondChannelId: Id })
const OneRobot = v.object({ ...Room.entries, hashUid: v.string() })
const Command = v.object({ ...Room.entries, cmdId: Id, robotHashUid: v.string() })

/** How clients open a page. */
const OPEN_MODE = { frame: 1, browser: 2 }

/** What the robots of a room can do, and what they do there. */
export const robots: Feature = {
  main(host) {
    const messages = {
      去约局: { type: 'toChannel', data: { fid: 6100001, sid: 7100003 } },
      关闭: { type: 'close' },
    }
    host.get('/topic/h5/robot', anyone, (_request, reply) =>
      sendFramedPage(reply, { title: '查规则', messages }),
    )
  },

  pc(host, platform) {
    const { addresses, chat, state } = platform
    // Whoever tells them something hears first that his message has arrived.
    chat.listen((entry) => {
      if ('message' in entry) setImmediate(() => answerAsRobots(platform, entry.message))
    })

    const findRobot = (uid: number, secondChannelId: number, hashUid: string) => {
      const room = findSubChannel(state, secondChannelId)
      mustView(state, uid, room)
      const robot = robotsIn(state, room).find(
        (each) => state.accounts[each.uid]?.hashUid === hashUid,
      )
      if (!robot) throw new Refusal(BAD_REQUEST, '该机器人不在子频道中')
      return { room, robot }
    }

    host.get(`${PATH}/queryBatch`, (request) => {
      const uid = signedInCaller(state, request)
      const room = findSubChannel(state, checkFields(Room, request.query).secondChannelId)
      mustView(state, uid, room)
      return success(robotsIn(state, room).map((robot) => describeRobot(platform, room, robot)))
    })

    host.get(`${PATH}/query`, (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId, hashUid } = checkFields(OneRobot, request.query)
      const { room, robot } = findRobot(uid, secondChannelId, hashUid)
      return success(describeRobot(platform, room, robot))
    })

    host.get(`${PATH}/detail`, (request) => {
      const uid = signedInCaller(state, request)
      const { secondChannelId, cmdId, robotHashUid } = checkFields(Command, request.query)
      const { robot } = findRobot(uid, secondChannelId, robotHashUid)
      const page = robot.commands.find(({ id }) => id === cmdId)?.page
      if (!page) throw new Refusal(BAD_REQUEST, '该指令没有详情')
      return success({ urlInfo: toUrlInfo(addresses.main, page) })
    })
  },
}

/** By its other name the main site is a stranger's. */
const toUrlInfo = (site: string, page: NonNullable<RobotCommand['page']>) => ({
  webUrl: (page.isOfStranger ? site.replace('127.0.0.1', 'localhost') : site) + page.path,
  openMode: page.isInBrowser ? OPEN_MODE.browser : OPEN_MODE.frame,
})
