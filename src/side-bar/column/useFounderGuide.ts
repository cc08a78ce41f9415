import { multiUserSlice } from '../../channels/me/multi-user'
import { useMyUserData } from '../../channels/me/my-user-data'
import type { NewChannelGuide } from '../../channels/new-channel-guide'
import { useCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { selectLoginUserId } from '../../signin/my-user-info'
import { useAppDispatch, useAppSelector } from '../../store/app-hooks'

type Step = keyof NewChannelGuide

/** What the founder of the open channel hasn't seen yet, and a function for what he has. */
export function useFounderGuide() {
  const firstChannelId = useCurrentVisitChannelID('firstChannelId')
  const guide = useMyUserData()?.guideForNewChannel?.[firstChannelId]
  const uid = useAppSelector(selectLoginUserId)
  const dispatch = useAppDispatch()
  const { updateGuideForNewChannel } = multiUserSlice.actions
  return {
    isPending: (step: Step) => guide?.[step].finished === false,
    finish(stepField: Step) {
      if (guide)
        dispatch(updateGuideForNewChannel({ uid, firstChannelId, stepField, result: true }))
    },
  }
}
