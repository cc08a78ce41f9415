import { EnumBizType } from '#common/biz-types'
import { ZVIMElemType } from '#common/engines/im-records'
import { addToDo, newsOf, placeOf, ToDoAction } from '../to-dos'
import { type Community, DAY, HOUR, type Message, MINUTE } from './community'
import { admin, lin, xia } from './people'

const ROOM = 7100010
const TEXT = '周六改到七点半开局，看到的朋友确认一下，人齐了我就订晚饭。'

/** One that two have confirmed. */
export function toDos(community: Community): void {
  const { now, state } = community
  const time = now - HOUR
  const text = { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT, text: TEXT } as const
  const source: Message = { uid: lin, time, elements: [text] }
  const line: Message = { uid: lin, time: time + MINUTE, elements: [] }
  community.write(ROOM, source, line)
  community.whenPlaced((sequenceOf) => {
    const place = { subChannelId: ROOM, sequence: sequenceOf(source) }
    const toDo = addToDo(state, { ...place, endsAt: now + 2 * DAY })
    toDo.done = [xia, admin].map((uid, index) => ({ uid, time: time + (index + 2) * MINUTE }))
    const { nickname } = state.accounts[lin] ?? {}
    const data = { ...placeOf(state, toDo), nickname, ...newsOf(state, toDo, ToDoAction.set) }
    const custom = { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM, msgType: '', desc: '' } as const
    line.elements = [
      { ...custom, data: JSON.stringify({ bizType: EnumBizType.TodoReminder, data }) },
    ]
  })
}
