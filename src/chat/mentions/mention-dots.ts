import { dot } from '../../analytics/dots'
import { describeRoom, typeOfRoom } from '../input/describe-room'
import type { Room } from '../input/send-message'

const CODE = '11010220200D'
const ROOM = '1'
const MEMBER = '2'

const describe = (room: Room) => ({ ...describeRoom(room), _channel_type: typeOfRoom(room) })

/** What people name in their texts. */
export const mentionDots = {
  roomsShown: (room: Room) => dot.expose(CODE, { ...describe(room), _act_type: ROOM }),
  roomChosen: (room: Room) => dot.click(CODE, { ...describe(room), _act_type: ROOM }),
  memberChosen: (room: Room, _botappid: number | string) =>
    dot.click(CODE, { ...describe(room), _act_type: MEMBER, _botappid }),
}
