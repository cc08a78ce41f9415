import { type RefObject, useEffect, useEffectEvent, useRef } from 'react'
import { streamDot } from '../../analytics/dots'
import { useAppSelector } from '../../store/app-hooks'
import type { EditorHandle } from '../editor/Editor'
import type { Room } from './send-message'

interface SignatureCommand {
  needSigCmd?: number
  sigRobotName?: string
  sigRobotHashUid?: string
  sigDesc?: string
  abKey?: string
}

const WANTED = 2

/** Some rooms ask for a word to their robot: the bar begins it, once in a visit. */
export function useSignatureCommand(
  isEditable: boolean,
  { firstChannelId, secondChannelId }: Room,
  editor: RefObject<EditorHandle | null>,
) {
  const command = useAppSelector(({ editorStore }) => editorStore.robotCmd) as SignatureCommand
  const isBegun = useRef(false)
  const begin = useEffectEvent(() => {
    const { needSigCmd, sigRobotName, sigRobotHashUid, sigDesc, abKey } = command
    if (isBegun.current || !isEditable || Number(needSigCmd) !== WANTED) return
    isBegun.current = true
    streamDot.expose('11010220B003', {
      _pinid: String(firstChannelId),
      _s_pinid: String(secondChannelId),
      _com_id: String(abKey ?? ''),
    })
    if (!sigRobotName || !sigRobotHashUid || !sigDesc) return
    editor.current?.begin({ id: sigRobotHashUid, name: sigRobotName }, `${sigDesc} `)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: it looks again when one of them changes
  useEffect(begin, [command, isEditable])
}
