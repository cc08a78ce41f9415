import { EnumBizType } from '#common/biz-types'
import type { Platform } from './hosts'
import type { State, ToDo } from './state'

const HOUR = 3_600_000

/** How long members have. */
export const toDoTimes = [
  { type: 1, text: '1小时后', duration: HOUR },
  { type: 2, text: '1天后', duration: 24 * HOUR },
  { type: 3, text: '3天后', duration: 72 * HOUR },
  { type: 4, text: '7天后', duration: 168 * HOUR },
]
const USUAL_TIME = 2

const DONE = 3

/** What a notice tells of a to-do. */
export const ToDoAction = { set: 1, ended: 3 }

/** The newest first. */
export const openToDosIn = ({ toDos }: State, subChannelId: number): ToDo[] =>
  Object.values(toDos)
    .filter((toDo) => toDo.subChannelId === subChannelId && !toDo.end)
    .toReversed()

/** Not seen yet, seen, or done. */
export function statusFor({ seenBy, done }: ToDo, uid: number): number {
  if (done.some((each) => each.uid === uid)) return DONE
  return seenBy.includes(uid) ? 2 : 1
}

/** Whether there is one that the user has still to confirm. */
export const hasToDo = (state: State, uid: number, subChannelId: number): boolean =>
  openToDosIn(state, subChannelId).some((toDo) => statusFor(toDo, uid) !== DONE)

export function addToDo(state: State, toDo: Pick<ToDo, 'subChannelId' | 'sequence' | 'endsAt'>) {
  const id = 1 + Math.max(0, ...Object.keys(state.toDos).map(Number))
  const added: ToDo = { id, ...toDo, seenBy: [], done: [] }
  state.toDos[id] = added
  return added
}

/** What a room's clients want to know of them. */
export const describeToDos = (state: State, uid: number, subChannelId: number) => ({
  todoList: openToDosIn(state, subChannelId).map((toDo) => ({
    todoId: toDo.id,
    todoStatus: statusFor(toDo, uid),
    todoFinishNum: toDo.done.length,
    todoMsgId: toDo.sequence,
  })),
  todoTimeSelectList: toDoTimes.map(({ type, text }) => ({
    todoTimeType: type,
    todoTimeDesc: text,
    defaultSelect: Number(type === USUAL_TIME),
  })),
})

/** `hasStartTodo` keeps the room's mark in the side bars. */
export const newsOf = (state: State, toDo: ToDo, todoAction: number) => ({
  todoAction,
  todoId: toDo.id,
  seqId: toDo.sequence,
  todoFinishNum: toDo.done.length,
  hasStartTodo: openToDosIn(state, toDo.subChannelId).length > 0,
})

export const placeOf = ({ subChannels }: State, { id, subChannelId }: ToDo) => ({
  firstChannelId: subChannels[subChannelId]?.firstChannelId,
  secondChannelId: subChannelId,
  todoId: id,
})

/** Also those whose time came while the platform was off. */
export function endDueToDos({ chat, state, saveSoon }: Platform): void {
  for (const toDo of Object.values(state.toDos)) {
    if (toDo.end || toDo.endsAt > Date.now()) continue
    toDo.end = { time: toDo.endsAt }
    const news = { ...placeOf(state, toDo), ...newsOf(state, toDo, ToDoAction.ended) }
    chat.notifyRoom(toDo.subChannelId, EnumBizType.TodoReminderOvertime, news)
    saveSoon()
  }
}
