import * as v from 'valibot'
import { signedInCaller } from '../callers'
import { success } from '../envelope'
import { Id } from '../field-types'
import { checkFields } from '../fields'
import type { Feature } from '../hosts'
import { pictureAddress } from './pictures'

const PATH = '/japi/channel/pc/user/search'

const Page = v.object({ current: Id, size: Id })
const TopicName = v.object({ topic: v.string() })
const Nickname = v.object({ nickname: v.string() })

/** Topics and people whose posts a sub-channel can gather. */
export const postSources: Feature = {
  pc(host, { addresses, state }) {
    host.get(`${PATH}/topic/list`, (request) => {
      signedInCaller(state, request)
      const { current, size } = checkFields(Page, request.query)
      return success(state.topics.slice((current - 1) * size, current * size))
    })

    host.get(`${PATH}/topic`, (request) => {
      signedInCaller(state, request)
      const { topic } = checkFields(TopicName, request.query)
      return success(state.topics.filter(({ name }) => name.includes(topic)))
    })

    host.get(`${PATH}/creator`, (request) => {
      signedInCaller(state, request)
      const { nickname } = checkFields(Nickname, request.query)
      const found = Object.values(state.accounts).filter((each) => each.nickname.includes(nickname))
      return success(
        found.map(({ uid, nickname: name, avatar }) => ({
          uid,
          nickname: name,
          headUrl: pictureAddress(addresses, avatar),
        })),
      )
    })
  },
}
