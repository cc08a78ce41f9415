import { get } from '../channel-requests'

interface LiveRoomInfo {
  rid: number
  nickName: string
  /** 1 while it streams. */
  showStatus: number
}

/** A live room of the streaming platform; nothing where it can't be had. */
export async function getRoomInfo(roomId: number | string): Promise<LiveRoomInfo | undefined> {
  const reply = await get<LiveRoomInfo>('common/room/info', { roomId }).catch(() => undefined)
  return reply?.error === 0 ? (reply.data ?? undefined) : undefined
}
