import type { Lv2PermissionInfo } from '../me/permission-services'

export interface EnteredRoom {
  firstChannelId: number
  secondChannelId: number
  /** Of the user there, and where the room's messages are: under the channel that owns it. */
  permissions: Lv2PermissionInfo
}

/**
 * What entering a room sets going in the features that fill it. They stand above this one and bring
 * their part when the page starts.
 */
export const roomPorts = {
  /** Shows the newest messages, and completes when they are there or can't be had. */
  openHistory: async (_room: EnteredRoom, _signal: AbortSignal): Promise<void> => {},
  /** The user has typed the password of a voice room. */
  voicePasswordAccepted: (_firstChannelId: number, _secondChannelId: number): void => {},
}

export function fillRoomPorts(ports: Partial<typeof roomPorts>): void {
  Object.assign(roomPorts, ports)
}
