import { useCheckIsLv1Inside } from '../../channels/me/membership'
import { Icon } from '../../components/Icon/Icon'
import { notify } from '../../components/ToastHost/notify'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'
import styles from './TodoReminder.module.css'
import { ToDoStatus } from './to-do-list'
import { confirmToDo } from './to-do-requests'
import { useOneAtATime } from './useOneAtATime'
import { useManagesToDos, useRoomToDos } from './useRoomToDos'

interface Room {
  firstChannelId: number
  secondChannelId: number
}

const HIGHEST_COUNT = 999

/** The newest to-do of the room: members confirm it here, managers see how many have. */
export function TodoReminder(room: Room) {
  const [toDo] = useRoomToDos(room.secondChannelId)
  const manages = useManagesToDos()
  const isInside = useCheckIsLv1Inside()
  const [, confirmOnce] = useOneAtATime()
  if (!toDo) return null

  const { todoId, todoStatus, todoFinishNum = 0 } = toDo
  const forMembers = (act: () => unknown) => () => {
    if (isInside) act()
    else notify('info', '请点击下方按钮加入频道后再试')
  }
  const show = forMembers(() =>
    getSingleInstance(InteractServices).emit('SHOW_TODO_DETAIL', { ...toDo }),
  )
  const confirm = forMembers(() => confirmOnce(() => confirmToDo({ ...room, todoId })))
  const name = (
    <span className={styles.name}>
      <Icon type="todo-icon" size={24} />
      待办
    </span>
  )
  if (manages) {
    const count = todoFinishNum > HIGHEST_COUNT ? `${HIGHEST_COUNT}+` : todoFinishNum
    return (
      <button type="button" className={styles.bar} onClick={show}>
        {name}
        <span className={styles.state}>{count}人已确认</span>
      </button>
    )
  }
  const isSeen = todoStatus === ToDoStatus.seen
  return (
    <div className={styles.bar}>
      <button type="button" onClick={show}>
        {name}
      </button>
      <button type="button" className={styles.state} onClick={isSeen ? confirm : show}>
        {isSeen ? '确认' : '待确认'}
      </button>
    </div>
  )
}
