import { dataOf, read } from '../channel-api'

interface LiveRoomInfo {
  rid: number
  nickName: string
  /** 1 while it streams. */
  showStatus: number
}

/** A live room of the streaming platform, or why it can't be had. */
export const readRoomInfo = (roomId: number | string) =>
  read<LiveRoomInfo>('common/room/info', { roomId })

/** Nothing where it can't be had. */
export const getRoomInfo = (roomId: number | string) => dataOf(readRoomInfo(roomId))
