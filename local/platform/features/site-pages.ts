/*
 * Serves the simple pages of the main host: a fixed one for each entry of SITE_PAGES, and one for
 * any live room number. `findLiveRoom` joins the live rooms of channels with the listed ones, and
 * is also what decides elsewhere whether a live room exists.
 */
import { escape as escapeHtml } from 'es-toolkit'
import type { Feature } from '../hosts'
import { sendPage } from '../pages/page'
import { anyone } from '../signed-requests'
import type { State } from '../state'

/** Where the links of the application lead. */
export const SITE_PAGES: Record<string, [title: string, text: string]> = {
  '/client': ['ZervaAPP', '在手机上安装ZervaAPP，随时随地和频道里的朋友在一起。'],
  '/cms/docs/agreement.shtml': ['注册协议', '使用Zerva账号，就是同意善待这里的每一个人。'],
  '/cms/docs/privacy.shtml': ['隐私政策', '本地平台的数据只保存在这台电脑上。'],
  '/cms/docs/conduct.shtml': ['社区行为规范', '友善交流，不发广告，不骚扰他人。'],
  '/cms/docs/service.shtml': ['服务声明', '频道主要照看好自己的频道，不发布违法内容。'],
  '/member/findpassword': ['找回密码', '忘记了密码？用手机验证码也可以登录。'],
  '/member/feedback': ['自助系统', '如果认为账号被误封，可以在这里提交申诉。'],
  '/member/cp': ['实名认证', '本地平台相信每一个人，这里不需要证件。'],
  '/topic/newcomers': ['新人手册', '第一次来，跟着一桌看一局就会了。'],
  '/channel/nx/': ['联系客服', '客服每天九点到二十一点在线。'],
}

export const sitePages: Feature = {
  main(host, { state }) {
    // Matches digits alone, so '/123' comes here while '/client' does not, and Number below cannot
    // give NaN.
    host.get('/:liveRoomId(^\\d+$)', anyone, (request, reply) => {
      const { liveRoomId } = request.params as { liveRoomId: string }
      // An unknown number still gets a page, with the general name and no streamer.
      const { name = '直播间', streamer = '' } = findLiveRoom(state, Number(liveRoomId)) ?? {}
      return sendPage(reply, escapeHtml(name), `<p>${escapeHtml(streamer)}的直播间</p>`)
    })

    for (const [path, [title, text]] of Object.entries(SITE_PAGES)) {
      // The table's texts go in as markup, without the escaping that names from the state get
      // above.
      host.get(path, anyone, (_request, reply) => sendPage(reply, title, `<p>${text}</p>`))
    }
  },
}

/** Those in lists are streaming. */
export function findLiveRoom({ firstChannels, listedLiveRooms }: State, liveRoomId: number) {
  const ofChannels = Object.values(firstChannels).flatMap(({ liveRoom }) => liveRoom ?? [])
  // The title is renamed so that both sources have a `name`.
  const listed = listedLiveRooms.map(({ title, ...room }) => ({
    ...room,
    name: title,
    isLive: true,
  }))
  // Where both have the same id, the channel's room wins. Without a match the result is undefined.
  return [...ofChannels, ...listed].find(({ id }) => id === liveRoomId)
}
