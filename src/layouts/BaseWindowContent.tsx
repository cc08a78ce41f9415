import { memo, type ReactNode, useEffect, useState } from 'react'
import { useParams, useRevalidator } from 'react-router'
import { MessageNotifyService } from '../alerts/message-notify-service'
import { TimHandleServices } from '../channels/notices/tim-handle-services'
import { ChatContentServices } from '../chat/chat-content-services'
import { loadedLater } from '../components/loaded-later'
import { useIMInit } from '../im/useIMInit'
import { useMuteNotices } from '../members/bans/useMuteNotices'
import { useInteractEvents } from '../services/dialog-bus/useInteractEvents'
import { useService } from '../services/service-look-up'
import { useHotKeyRegister } from '../settings/hotkeys/useHotKeyRegister'
import { useOnLogout } from '../signin/useLoginState'
import { useMyProfile } from '../signin/useMyProfile'
import { useAppDispatch } from '../store/app-hooks'
import { appReady } from '../store/page-actions'
import { useUserInfoSyncFromCache } from './useUserInfoSyncFromCache'

const Dialogs = loadedLater(async () => (await import('./Dialogs')).Dialogs)

/** However busy the page is, dialogs can be asked for after this time. */
const LONGEST_WAIT = 1000

interface BaseWindowContentProps {
  className?: string | undefined
  children: ReactNode
}

/** Does what lasts as long as the window's content: it signs the user in to the chat and loads his profile. */
export function BaseWindowContent({ className, children }: BaseWindowContentProps) {
  const dispatch = useAppDispatch()
  useIMInit()
  useMyProfile()
  useUserInfoSyncFromCache()
  useHotKeyRegister()
  useService(MessageNotifyService)
  useMuteNotices()
  const { revalidate } = useRevalidator()
  // Guards let a user into his rooms, not the next one, and lead guests out of them.
  useOnLogout(revalidate)
  useChannelHandlers()
  useEffect(() => {
    dispatch(appReady())
  }, [dispatch])

  return (
    <div className={className}>
      <LaterDialogs />
      {children}
    </div>
  )
}

/** Their code would hold up what is looked at first. No route changes them. */
const LaterDialogs = memo(function LaterDialogs() {
  const [isTime, setTime] = useState(false)
  useEffect(() => {
    const waiting = requestIdleCallback(() => setTime(true), { timeout: LONGEST_WAIT })
    return () => cancelIdleCallback(waiting)
  }, [])
  // Whoever asks for one doesn't wait for that time.
  useInteractEvents(({ type }) => type !== 'DESTORY_ALL' && setTime(true))
  return isTime && <Dialogs />
})

/** System notices are answered for the first-level channel that is open. */
function useChannelHandlers() {
  const { firstChannelId } = useParams()
  const notices = useService(TimHandleServices)
  const chat = useService(ChatContentServices)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each channel has handlers of its own
  useEffect(() => {
    notices.registerTimServices()
    chat.clearAllMsgMergeData()
    return () => notices.clearRegister()
  }, [firstChannelId, notices, chat])
}
