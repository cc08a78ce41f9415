/*
 * Hosts two dialogs for the to-dos of the current room, each opened by its own event and brought
 * in by a dynamic import. The hosts add the room's ids to what the event carried.
 */
import { useCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { loadedLater } from '../../components/loaded-later'
import { useDialogRequest } from '../../services/dialog-bus/useDialogRequest'

const Setting = loadedLater(async () => (await import('./TodoSettingModal')).TodoSettingModal)
const Detail = loadedLater(async () => (await import('./ToDoModal')).ToDoModal)

/** What concerns the to-dos of the open room closes with it. */
export function ToDoDialogs() {
  const { firstChannelId, secondChannelId } = useCurrentVisitChannelID()
  const room = { firstChannelId, secondChannelId }
  // The prefix keeps the keys of the two siblings different.
  return (
    <>
      <TodoSettingModalHost key={`new ${secondChannelId}`} {...room} />
      <ToDoModalHost key={secondChannelId} {...room} />
    </>
  )
}

interface Room {
  firstChannelId: number
  secondChannelId: number
}

function TodoSettingModalHost(room: Room) {
  // The closing event gives null, which draws nothing; undefined stands for events that do not
  // concern this dialog.
  const [request, close] = useDialogRequest(({ type, data }) => {
    if (type === 'SHOW_TODO_MODAL') return data
    return type === 'CLOSE_TODO_MODAL' ? null : undefined
  })
  return request && <Setting {...room} {...request} onClose={close} />
}

function ToDoModalHost(room: Room) {
  const [todoId, close] = useDialogRequest(({ type, data }) =>
    type === 'SHOW_TODO_DETAIL' ? data.todoId || undefined : undefined,
  )
  return todoId && <Detail key={todoId} toDo={{ ...room, todoId }} onClose={close} />
}
