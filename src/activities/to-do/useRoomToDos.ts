import { useEffect, useEffectEvent, useMemo, useReducer } from 'react'
import { EnumBizType } from '#common/biz-types'
import { read } from '../../channels/channel-api'
import { useLoaded } from '../../channels/useLoaded'
import { followNotices } from '../../im/follow-notices'
import type { SystemNotice } from '../../im/im-observables'
import { dc, type TodoEntry, type TodoTime } from '../../messages/room-to-dos'
import { useInteractEvents } from '../../services/dialog-bus/useInteractEvents'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { useAppSelector } from '../../store/app-hooks'
import { numberOf } from '../../values/foreign'
import { addNews, openToDos, ToDoStatus } from './to-do-list'

interface Config {
  todoList?: TodoEntry[]
  todoTimeSelectList?: TodoTime[]
}

/** Whether the user makes and ends to-dos in the open room. */
export const useManagesToDos = () =>
  useAppSelector(({ permissionReducer }) => permissionReducer.lv2ChannelPermissionData.toDo)

/**
 * The open to-dos of a room, which others find in `dc` as long as this room is shown. Anybody can write
 * what looks like a notice into the chat: the server alone says what there is to do.
 */
export function useRoomToDos(secondChannelId: number): TodoEntry[] {
  const manages = useManagesToDos()
  const [config, load] = useLoaded(() =>
    read<Config>('second/secondaryConfigList', { secondChannelId }),
  )
  const [news, add] = useReducer(addNews, {})
  useInteractEvents((event) => {
    if (event.type !== 'UPDATE_ENTRY_STATUS') return
    const { type, data } = event.data
    const isSeen = type === 'RIGHT_TEXT_CHANGE'
    add({ ...data, todoStatus: isSeen ? ToDoStatus.seen : ToDoStatus.done })
  })
  const reload = useEffectEvent(load)
  useEffect(() => {
    const reloadHere = (notice: SystemNotice) => {
      if (notice.secondChannelId === secondChannelId) reload()
    }
    const leave = followNotices({
      [EnumBizType.TodoReminder]: reloadHere,
      [EnumBizType.TodoReminderOvertime]: reloadHere,
      [EnumBizType.TodoReminderFinishNum]: ({ todoId, todoFinishNum }) =>
        add({ todoId: Number(todoId), todoFinishNum: numberOf(todoFinishNum) || 0 }),
    })
    // Whoever might have missed messages might have missed a notice. The first page is no news.
    let isRepeated = true
    const pages = getSingleInstance(StreamServices).subscribe(
      'LIST_READY_DONE',
      () => {
        if (!isRepeated) reload()
      },
      { replay: 1 },
    )
    isRepeated = false
    const refusals = getSingleInstance(StreamServices).subscribe('TODO_REFUSED', () => reload())
    return () => {
      leave()
      pages.unsubscribe()
      refusals.unsubscribe()
    }
  }, [secondChannelId])

  const toDos = useMemo(
    () => openToDos(config?.todoList ?? [], news, manages),
    [config, news, manages],
  )
  useEffect(() => dc.push('todoList', { todoList: toDos }), [toDos])
  useEffect(
    () => dc.push('todoSettingConfig', { todoTimeSelectList: config?.todoTimeSelectList ?? [] }),
    [config],
  )
  useEffect(() => leaveRoom, [])
  return toDos
}

/** The next room has others. */
function leaveRoom() {
  dc.push('todoList', { todoList: [] })
  dc.push('todoSettingConfig', { todoTimeSelectList: [] })
}
