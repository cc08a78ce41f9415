import { useEffect, useEffectEvent } from 'react'
import { getStore } from '../../store/app-store'
import { useTitleBarState } from '../../window/title-bar'
import { selectGroupBySubChannelId } from '../rooms/sub-channel-views'
import { selectSubChannelInfoById } from '../rooms/sub-channels'
import { selectCurrentVisitChannelID, useCurrentVisitChannelID } from '../visit/current-visit'

/** Somebody comes, or goes after some milliseconds. */
export interface PageView {
  isLeavePage: boolean
  event_id: 2 | 10
  type: 1 | 2
  ext: {
    _pinid: string
    _s_pinid: string
    _group_id: string
    _url_source: string
    _need_password: '0' | '1'
    _dura?: string
  }
}

export function describePlace(firstChannelId: number, secondChannelId: number): PageView['ext'] {
  const state = getStore().getState()
  return {
    _pinid: String(firstChannelId),
    _s_pinid: String(secondChannelId),
    _group_id: String(selectGroupBySubChannelId(state, secondChannelId) ?? 0),
    _url_source: String(state.common.channel.fromSource ?? 0),
    _need_password: selectSubChannelInfoById(state, secondChannelId)?.needPassword ? '1' : '0',
  }
}

/**
 * Tells of each time that the user has a place before him: from his coming there, or to the window,
 * until he leaves either. Without a channel he is nowhere.
 */
export function usePageViews(
  firstChannelId: number,
  getSecondChannelId: () => number,
  callback: (view: PageView) => void,
): void {
  const isActive = useTitleBarState('isWindowActive')
  const tell = useEffectEvent(callback)
  const describe = useEffectEvent(() => describePlace(firstChannelId, getSecondChannelId()))
  useEffect(() => {
    if (!firstChannelId || !isActive) return
    const since = Date.now()
    const ext = describe()
    tell({ isLeavePage: false, event_id: 2, type: 1, ext })
    return () => {
      const _dura = String(Date.now() - since)
      tell({ isLeavePage: true, event_id: 10, type: 2, ext: { ...ext, _dura } })
    }
  }, [firstChannelId, isActive])
}

/** Of the open first-level channel. */
export function useChannelPagePv(callback: (view: PageView) => void): void {
  const firstChannelId = useCurrentVisitChannelID('firstChannelId')
  usePageViews(firstChannelId, () => selectCurrentVisitChannelID().secondChannelId, callback)
}
