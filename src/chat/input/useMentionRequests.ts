import { type RefObject, useEffect, useEffectEvent } from 'react'
import { getSingleInstance } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import type { EditorHandle } from '../editor/Editor'
import { EditorServices } from '../editor-services'
import { toRobot } from '../robots/commands'

/** Mentions whom the user has picked elsewhere, in the member list for example. */
export function useMentionRequests(isEditable: boolean, editor: RefObject<EditorHandle | null>) {
  const someone = useAppSelector(({ editorStore }) => editorStore.atSomeone)
  const mention = useEffectEvent(({ id, name = '', prefix = '@', ...person }: typeof someone) => {
    if (!id) return
    const robot = toRobot({ ...person, hashUid: id, nickname: name })
    if (isEditable) editor.current?.insertChip({ id, name, prefix }, robot)
    getSingleInstance(EditorServices).setState('atSomeone', {})
  })
  useEffect(() => mention(someone), [someone])
}
