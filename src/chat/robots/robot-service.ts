import { isPlatformPage } from '#common/webapi/own-hosts'
import { dataOf, read } from '../../channels/channel-api'
import { readPlace } from '../../channels/visit/place'
import { notify } from '../../components/ToastHost/notify'
import { fillChatPort, type SpecialCommand } from '../../members/chat-port'
import { LatestLoad } from '../../services/latest-load'
import { getSingleInstance } from '../../services/service-look-up'
import { Service } from '../../signin/service-base'
import { openLink, toWebPage } from '../../text/links'
import { untilAnswered } from '../../timing/keep-trying'
import { CommonIframeWrapperServices } from '../../window/common-iframe-wrapper-services'
import { type MentionedRobot, withToken } from './commands'
import { robotDots } from './robot-dots'
import { type Robot, robotSlice } from './robots'

interface CommandDetail {
  urlInfo?: { webUrl?: string; openMode?: number }
}

const PATH = 'v3/robot/channel/command'
const IN_BROWSER = 2
const { showRobotListPop, showRobotPop, closeRobotPop } = robotSlice.actions

/** The robots of a room, and what they can be told there. */
export class RobotService extends Service {
  readonly #openings = new LatestLoad()

  /** Nothing without a good answer. */
  getChannelRobotList = (params: { secondChannelId: number }) =>
    dataOf(read<Robot[]>(`${PATH}/queryBatch`, params))

  getRobotDetail = (params: { secondChannelId: number; hashUid: string }) =>
    dataOf(read<Robot>(`${PATH}/query`, params))

  showRobotList(secondChannelId: number): void {
    this.#ask(
      () => this.getChannelRobotList({ secondChannelId }),
      (answer) => {
        const robotList = answer.map(withCommands)
        this.dispatch(showRobotListPop({ robotList, secondChannelId }))
        robotDots.listOpened(secondChannelId)
      },
    )
  }

  /** He shows at once, without commands until they are known. */
  showRobot(secondChannelId: number, { hashUid, nickname, headUrl }: MentionedRobot): void {
    const known = { hashUid, nickname, ...(headUrl && { avatar: headUrl }) }
    this.dispatch(showRobotPop({ robot: known, secondChannelId }))
    this.#ask(
      () => this.getRobotDetail({ secondChannelId, hashUid }),
      (robot) => {
        this.dispatch(showRobotPop({ robot: withCommands(robot), secondChannelId }))
        robotDots.robotOpened(secondChannelId, robot)
      },
    )
  }

  closeRobotPop(): void {
    this.#openings.end()
    this.dispatch(closeRobotPop())
  }

  /** Opens the page of a command that is more than a text. */
  async resolveSpecialRobotCmd(command: SpecialCommand): Promise<void> {
    const reply = await read<CommandDetail>(`${PATH}/detail`, command)
    if (readPlace().secondChannelId !== Number(command.secondChannelId)) return
    const { webUrl = '', openMode } = reply?.data?.urlInfo ?? {}
    const page = toWebPage(webUrl)
    if (reply?.error !== 0 || !page) {
      notify('info', (reply?.error && reply.msg) || '指令详情信息获取失败~')
    } else if (Number(openMode) === IN_BROWSER) openLink(page)
    else {
      const isOwn = isPlatformPage(page, hostChannel.environment.config)
      const address = isOwn ? withToken(page, await login.getToken()) : page
      getSingleInstance(CommonIframeWrapperServices).openIframeWrapper(address)
    }
  }

  /** Until there is an answer, or something else is opened. */
  async #ask<Data>(load: () => Promise<Data | undefined>, show: (data: Data) => void) {
    const isWanted = this.#openings.start()
    const data = await untilAnswered(load, isWanted)
    if (data && isWanted()) show(data)
  }
}

/** Whoever has a list, even an empty one, has answered. */
const withCommands = (robot: Robot): Robot => ({ ...robot, cmdList: robot.cmdList ?? [] })

fillChatPort({
  resolveSpecialRobotCmd(command) {
    getSingleInstance(RobotService).resolveSpecialRobotCmd(command)
  },
})
