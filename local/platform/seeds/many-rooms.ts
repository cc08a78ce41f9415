/*
 * Builds a channel of 40 floors with 25 rooms each, a thousand in all, and then makes its owner a
 * member of each channel known by then. Channels added afterwards are left out, so this seed
 * belongs after the others that add some.
 */
import { ChannelType } from '#common/channel-kinds'
import type { Community } from './community'
import { admin, everywhere } from './people'

const id = 6100004
const FIRST_ROOM = 7_600_001
const FLOORS = 40
const ROOMS = 25

/** The largest channel, and somebody who has joined every one. */
export function manyRooms(community: Community): void {
  community.addPerson(everywhere, '哪儿都有我', { phone: '86 13800000016' })
  const floors = Array.from({ length: FLOORS }, (_, floor) => {
    // Ids run on across floors, from 7600001 to 7601000. Floor 2 and room 4, counted from zero,
    // give 7600055, named 3层5号.
    const rooms = Array.from({ length: ROOMS }, (_, room) => ({
      id: FIRST_ROOM + floor * ROOMS + room,
      name: `${floor + 1}层${room + 1}号`,
    }))
    return [`${floor + 1}层`, rooms]
  })
  const channel = { id, name: '千间茶馆', type: ChannelType.hobby, ownerUid: everywhere }
  community.addChannel(channel, Object.fromEntries(floors))
  community.join(id, admin)
  for (const { id: each } of Object.values(community.state.firstChannels)) {
    community.join(each, everywhere)
  }
}
