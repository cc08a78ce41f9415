import { signedInCaller } from '../callers'
import { success } from '../envelope'
import type { Feature } from '../hosts'
import { sendFramedPage, VIEWER_PATH } from '../pages/framed-page'
import { anyone } from '../signed-requests'

/** The pages of activities, which clients show in frames. */
export const framedPages: Feature = {
  main(host, { state }) {
    host.get(VIEWER_PATH, anyone, (request) => {
      const { nickname } = state.accounts[signedInCaller(state, request)] ?? {}
      return success({ nickname })
    })

    host.get('/topic/h5/survey-h5', anyone, (_request, reply) =>
      sendFramedPage(reply, { title: '信息收集', messages: { 完成: { type: 'CLOSE_PAGE' } } }),
    )
  },
}
