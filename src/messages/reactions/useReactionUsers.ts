import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { CommonServices } from '../../channels/common-services'
import { useService } from '../../services/service-look-up'
import { useRetries } from '../../timing/useRetries'
import { OperationServices } from '../actions/operation-services'
import type { MessageDialogRequest } from './message-dialog'
import type { ReactionUser } from './reaction-user'

/**
 * The members who gave one reaction, page by page; nothing before the first page has come. A first page
 * that fails is asked for again by itself, a later one when the list is scrolled.
 */
export function useReactionUsers(
  { firstChannelId, secondChannelId, msgSeq }: MessageDialogRequest,
  declareEmoticonId: number | string,
) {
  const operations = useService(OperationServices)
  const common = useService(CommonServices)
  const [users, setUsers] = useState<ReactionUser[]>()
  const [hasFailed, setFailed] = useState(false)
  const next = useRef({ page: 1, isLoading: false, isLast: false })

  const loadNext = async () => {
    const { page, isLoading, isLast } = next.current
    if (isLoading || isLast) return
    next.current.isLoading = true
    const place = { firstChannelId, secondChannelId, msgSeq, declareEmoticonId }
    const reply = await operations.getEmojiSelectedList({ ...place, current: page }, !hasFailed)
    next.current.isLoading = false
    setFailed(!reply)
    if (!reply) return
    const { records, current, size, total } = reply
    next.current = { page: page + 1, isLoading: false, isLast: current * size >= total }
    // Somebody who reacts meanwhile moves the others to the next page.
    setUsers((known = []) => [...known, ...records.filter((user) => !has(known, user))])
    common.updateUserProp(
      records.map(({ hashUid, headUrl, nickname, channelNickname }) => ({
        hashUid,
        avatar: headUrl,
        nick: nickname,
        channelNickname,
      })),
    )
  }
  const start = useEffectEvent(loadNext)
  useEffect(() => void start(), [])
  useRetries(hasFailed && !users, loadNext)
  return { users, loadNext }
}

const has = (users: readonly ReactionUser[], { hashUid }: ReactionUser) =>
  users.some((known) => known.hashUid === hashUid)
