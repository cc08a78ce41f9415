import { SubChannelType } from '#common/channel-kinds'
import { RoleGroupType } from '#common/identity-groups'
import { JoinMode } from '#common/ipc/voice'
import { setRight } from '../channel-layout'
import { groupsOf } from '../identity-groups'
import type { Community } from './community'

const HOME = 6100001
const { voice } = SubChannelType

/** Voice rooms that not everybody gets into, and one where people wait for a microphone. */
export function voiceRooms({ state, addSubChannels }: Community): void {
  const uids = Object.keys(state.members[HOME] ?? {}).map(Number)
  const waiting = uids.slice(-13, -11)
  const [office] = addSubChannels(HOME, '语音房', [
    { id: 7100023, name: '值班室', type: voice },
    { id: 7100024, name: '双人桌', type: voice, maxPeopleNum: 2, seatedUids: uids.slice(-11, -9) },
    {
      id: 7100025,
      name: '主持桌',
      type: voice,
      voiceMode: JoinMode.GROUP_MODE,
      seatedUids: uids.slice(-15, -11),
      listenerUids: waiting,
      applicantUids: waiting,
    },
  ])
  const managers = groupsOf(state, HOME).find(({ type }) => type === RoleGroupType.GROUP_TYPE_ADMIN)
  if (office && managers) setRight(state, office, 'viewed', [managers.id])
}
