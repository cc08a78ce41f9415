/*
 * Serves the pages that clients show in frames, each from a title and the messages it can send,
 * along with the data for a viewer page. The activity pages are fixed entries in `PAGES` and are
 * sent without looking at who asks. The viewer route instead needs a signed-in caller and answers
 * with that user's nickname and rooms.
 */
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import type { Feature } from '../hosts'
import { type FramedPage, sendFramedPage, VIEWER_PATH } from '../pages/framed-page'
import { rightsOfUser } from '../rights'
import { anyone } from '../signed-requests'

export const EXCHANGE_PAGE = '/topic/h5/exchange'

const TEAM_PLAY = 'wzry_play_with'
/**
 * Used twice by the team page: as its greeting and again for 重新报到.
 */
const ready = { type: `ReadyMsg_${TEAM_PLAY}`, data: { isLoaded: true } }

/** What clients show in frames for activities, and what each page tells them. */
const PAGES: Record<string, FramedPage> = {
  '/topic/h5/survey-h5': { title: '信息收集', messages: { 完成: { type: 'CLOSE_PAGE' } } },
  '/topic/h5/webm-h5-play-with': {
    title: '组队',
    greeting: ready,
    messages: {
      重新报到: ready,
      结束游戏: { type: `StopGame_${TEAM_PLAY}`, data: { clicked: true } },
    },
  },
  '/topic/h5/union-sale': { title: '公会拍卖', messages: {} },
  [EXCHANGE_PAGE]: {
    title: '换号',
    messages: {
      去闲聊大厅: { type: 'toChannel', data: { fid: 6100001, sid: 7100002 } },
      关闭: { type: 'close' },
    },
  },
}

/** Pages that know their user by the token in their address. */
export const framedPages: Feature = {
  main(host, { state }) {
    host.get(VIEWER_PATH, anyone, (request) => {
      const uid = signedInCaller(state, request)
      const rightsOf = rightsOfUser(state, uid)
      // Goes through the rooms of all channels and keeps those the user may view, so the names of
      // the others aren't sent.
      const rooms = Object.values(state.subChannels).filter((room) => rightsOf(room).mayView)
      return success({
        nickname: state.accounts[uid]?.nickname,
        rooms: Object.fromEntries(rooms.map(({ id, name }) => [id, name])),
      })
    })

    // Each key of `PAGES` becomes a route, so a new entry there needs no further registration.
    for (const [path, page] of Object.entries(PAGES)) {
      host.get(path, anyone, (_request, reply) => sendFramedPage(reply, page))
    }
  },
}
