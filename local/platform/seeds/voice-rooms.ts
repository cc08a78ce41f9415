import { SubChannelType } from '#common/channel-kinds'
import { RoleGroupType } from '#common/identity-groups'
import { setRight } from '../channel-layout'
import { groupsOf } from '../identity-groups'
import type { Community } from './community'

const HOME = 6100001
const { voice } = SubChannelType

/** Voice rooms that not everybody gets into. */
export function voiceRooms({ state, addSubChannels }: Community): void {
  const seatedUids = Object.keys(state.members[HOME] ?? {})
    .map(Number)
    .slice(-11, -9)
  const [office] = addSubChannels(HOME, '语音房', [
    { id: 7100023, name: '值班室', type: voice },
    { id: 7100024, name: '双人桌', type: voice, maxPeopleNum: 2, seatedUids },
  ])
  const managers = groupsOf(state, HOME).find(({ type }) => type === RoleGroupType.GROUP_TYPE_ADMIN)
  if (office && managers) setRight(state, office, 'viewed', [managers.id])
}
