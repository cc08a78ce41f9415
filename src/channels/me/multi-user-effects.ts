import { startAppListening } from '../../store/app-store'
import { storeReadMarks, storeVisit } from '../visit/browse-storage'
import { multiUserSlice, toReadMarks } from './multi-user'

const { clearPostSubChannelTimeStamp, recordLastestChannelBrowerHistoryForJoinedChannel } =
  multiUserSlice.actions

/** Listeners run in the action's own turn: views that redraw after it find what they wrote. */
export function rememberVisits() {
  startAppListening({
    actionCreator: recordLastestChannelBrowerHistoryForJoinedChannel,
    effect: ({ payload: { uid, firstChannelID: fid, secondChannelID: sid } }) =>
      storeVisit(uid, { fid, sid }),
  })
  startAppListening({
    actionCreator: clearPostSubChannelTimeStamp,
    effect: ({ payload: { uid, subChannelIds } }, { getOriginalState }) => {
      const user = getOriginalState().multiUser.entities[String(uid)]
      const marks = Object.entries(toReadMarks(user?.postSubChannelTimeStamp ?? {}, subChannelIds))
      const set = marks.filter(([, mark]) => mark > 0)
      if (set.length > 0) storeReadMarks(Object.fromEntries(set))
    },
  })
}
