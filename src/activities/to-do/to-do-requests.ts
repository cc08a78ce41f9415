import { dot } from '../../analytics/dots'
import { change } from '../../channels/channel-api'
import { notify } from '../../components/ToastHost/notify'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'

export interface ToDoIds {
  firstChannelId: number
  secondChannelId: number
  todoId: number
}

async function changeToDo<Data>(path: string, fields: object) {
  const reply = await change<Data>(`todo/${path}`, fields, { failure: '网络繁忙' })
  if (reply?.error === 0) return reply
  getSingleInstance(StreamServices).getStream('TODO_REFUSED').next()
  return undefined
}

/** Tells the bar of the room as well. */
export async function confirmToDo(toDo: ToDoIds): Promise<boolean> {
  const reply = await changeToDo<object>('finishTodo', { ...toDo, version: 1 })
  if (!reply) return false
  notify('success', reply.msg || '已完成待办')
  const data = { ...reply.data, todoId: toDo.todoId }
  getSingleInstance(InteractServices).emit('UPDATE_ENTRY_STATUS', { type: 'NUM_AND_VISIBLE', data })
  return true
}

/** The same for one that the user has now seen. */
export async function viewToDo(toDo: ToDoIds): Promise<void> {
  if (!(await changeToDo('viewTodo', toDo))) return
  const data = { todoId: toDo.todoId }
  getSingleInstance(InteractServices).emit('UPDATE_ENTRY_STATUS', {
    type: 'RIGHT_TEXT_CHANGE',
    data,
  })
}

export async function endToDo(toDo: ToDoIds): Promise<boolean> {
  const reply = await changeToDo('end', toDo)
  if (!reply) return false
  notify('success', reply.msg || '操作成功')
  return true
}

const CLICKED = 1
const SHOWN = 3
const ACTS = { confirm: '1', end: '2' }

/** Tells analytics that a to-do was opened, or what was clicked there. */
export function reportToDo(
  { firstChannelId, secondChannelId, todoId }: ToDoIds,
  act?: keyof typeof ACTS,
): void {
  dot.report('20010220200M', act ? CLICKED : SHOWN, {
    _pinid: String(firstChannelId),
    _s_pinid: String(secondChannelId),
    _con_id: String(todoId),
    ...(act && { _act_type: ACTS[act] }),
  })
}
