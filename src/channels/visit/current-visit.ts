import { ChannelErrorType } from '#common/channel-kinds'
import type { RootState } from '../../start/create-store'
import { useAppSelector } from '../../store/app-hooks'
import { getStore } from '../../store/app-store'
import { createSliceHook } from '../../store/slice-hook'

/** Where the user is now. */
export function selectCurrentVisitChannelID(state: RootState = getStore().getState()) {
  const { channel } = state.common
  const voice = state.channel.voiceChannelControlPanel
  const { firstChannelId, secondChannelId } = channel
  return {
    firstChannelId,
    secondChannelId,
    routeFirstChannelId: firstChannelId,
    isEntered: channel.isEntered,
    isJoinedVoiceChannel:
      voice.connectStatus === 'connected' &&
      voice.firstChannelID === firstChannelId &&
      voice.secondChannelID === secondChannelId,
    fromSource: channel.fromSource,
  }
}

/** With a key, for one value alone: the open room changes far more often than its channel. */
export const useCurrentVisitChannelID = createSliceHook(selectCurrentVisitChannelID)

/** Whether the visited first-level channel turned out not to exist. */
export const useIsChannelGone = () =>
  useAppSelector(({ common }) => common.channel.detailChannelError === ChannelErrorType.inExistence)

/** @offered */
export const useCommonChannelData = () => useAppSelector(({ common }) => common.channel)

/**
 * How the user reached the visited channel, as text for links and analytics.
 * @offered
 */
export const getFromSourceText = () => String(getStore().getState().common.channel.fromSource || '')
