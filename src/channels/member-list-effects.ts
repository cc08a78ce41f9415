import { isVoiceType } from '#common/channel-kinds'
import type { RootState } from '../start/create-store'
import { startAppListening } from '../store/app-store'
import { memberListStatusSlice } from './member-list-status'
import { selectSubChannelInfoById } from './rooms/sub-channels'

const isInVoice = (state: RootState) => {
  const room = selectSubChannelInfoById(state, state.common.channel.secondChannelId)
  return isVoiceType(room?.secondChannelType)
}

/** Rooms to write in show their members until the user hides them, conversations once he asks. */
export function followMemberListDefault() {
  startAppListening({
    predicate: (_action, now, before) => isInVoice(now) !== isInVoice(before),
    effect: (_action, { dispatch, getState }) => {
      const isShown = !isInVoice(getState())
      dispatch(memberListStatusSlice.actions.setMemberListStatus(Number(isShown)))
    },
  })
}
