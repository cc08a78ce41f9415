import { isChannelId } from '#common/channel-ids'
import { groupSlice, selectGroupEntities } from '../channels/rooms/groups'
import { defaultLogger } from '../log/page-log'
import { userCardSlice } from '../members/user-card'
import { offsiteLinkSlice } from '../messages/offsite-links'
import { pcSettingSlice } from '../settings/pc-setting'
import { startAppListening } from '../store/app-store'
import { voiceContentSlice } from '../voice/voice-room'

/** Actions worth a line in the console, where support looks first. */
const LINES = new Map<string, string>([
  [pcSettingSlice.actions.updatePcSettings.type, 'store updatePcSettings'],
  [voiceContentSlice.actions.updateVoiceData.type, 'update payload =>'],
  [offsiteLinkSlice.actions.update.type, 'update IdentifiableOffsiteLink =>'],
  [offsiteLinkSlice.actions.updateInnerLinkParseRules.type, 'update innerLinkParseRules =>'],
  [userCardSlice.actions.update.type, 'user card slice => update payload: '],
])

export function logActions() {
  startAppListening({
    predicate: ({ type }) => LINES.has(type),
    effect: (action) =>
      defaultLogger.info(LINES.get(action.type), 'payload' in action ? action.payload : ''),
  })
  startAppListening({
    actionCreator: groupSlice.actions.removeSecondChannelFromGroup,
    effect({ payload }, { getState, getOriginalState }) {
      if (!isChannelId(payload.firstChannelID)) return
      const before = selectGroupEntities(getOriginalState())
      const groups = Object.values(selectGroupEntities(getState()))
      const changed = groups.find((group) => group !== before[group.key])
      defaultLogger.info('删除子频道成功， 清理本地数据', payload, changed)
    },
  })
}
