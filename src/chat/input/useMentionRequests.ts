import { type RefObject, useEffect, useEffectEvent } from 'react'
import { getSingleInstance } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import type { EditorHandle } from '../editor/Editor'
import { EditorServices } from '../editor-services'

/** Mentions whom the user has picked elsewhere, in the member list for example. */
export function useMentionRequests(isEditable: boolean, editor: RefObject<EditorHandle | null>) {
  const someone = useAppSelector(({ editorStore }) => editorStore.atSomeone)
  const mention = useEffectEvent(({ id, name, prefix }: typeof someone) => {
    if (!id) return
    if (isEditable) editor.current?.insertChip({ id, name: name ?? '', prefix: prefix ?? '@' })
    getSingleInstance(EditorServices).setState('atSomeone', {})
  })
  useEffect(() => mention(someone), [someone])
}
