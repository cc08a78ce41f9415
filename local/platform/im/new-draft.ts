import { randomInt } from 'node:crypto'
import type { Draft } from '#common/im/protocol'

type Content = Partial<Omit<Draft, 'topicId'>> & Pick<Draft, 'elements'>

/** What the platform itself writes into a room. */
export const newDraft = (content: Content): Omit<Draft, 'topicId'> => ({
  clientTime: Date.now(),
  random: randomInt(2 ** 31),
  priority: 0,
  atUserList: [],
  cloudCustomData: '',
  ...content,
})
