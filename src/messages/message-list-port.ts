import type { ChatListMessage } from './chat-list-message'
import type { MessageOrigin } from './message-origin'
import type { OwnReaction } from './reactions/own-reaction'
import type { describeSender } from './sender'

/** A message in its room, which may not be the open one any more. */
interface Place {
  message: ChatListMessage
  secondChannelId: number
}

interface Card {
  firstChannelId: number
  secondChannelId: number
  content: { bizType: number; data: object; actionType: string }
  sender: ReturnType<typeof describeSender>
}

interface Pin {
  firstChannelId: number
  secondChannelId: number
  msgSeq: number
}

/** What messages ask of the room that they belong to. The chat brings it. */
export const messageListPort = {
  /** Leads the reader to another message of the room. */
  jumpTo: (_sequence: number): void => {},
  /** Opens the viewer with the pictures that stand beside this one. */
  showPicture: (_id: string, _origin: MessageOrigin): void => {},
  /** Asks the user first, as taking a pin away does. */
  pin: async (_pin: Pin): Promise<void> => {},
  unpin: async (_pin: Pin): Promise<void> => {},
  /** For a message that grows: whoever sees the newest one goes on seeing it. */
  keepNewestInView: (_id: string): void => {},
  /** The message of this sequence, where there is one and it can be had. */
  findMessage: async (_sequence: number): Promise<ChatListMessage | undefined> => undefined,
  /** The same with the state of its card as it is now. */
  findCurrent: async (_sequence: number): Promise<ChatListMessage | undefined> => undefined,
  /** Lets the user answer a message. */
  reply: (_message: ChatListMessage): void => {},
  /** Asks the user whether to send a failed message again. */
  resend: (_id: string): void => {},
  /** The message as it is now, if the list shows it. */
  findShown: (_id: string): ChatListMessage | undefined => undefined,
  /** Sends a custom message to a room, whichever is open. Gives whether it has arrived there. */
  sendCard: async (_card: Card): Promise<boolean> => false,
  showRevoked: (_place: Place, _cloudCustomData: string): void => {},
  showReaction: (_place: Place, _reaction: OwnReaction): void => {},
}

export function fillMessageListPort(port: typeof messageListPort): void {
  Object.assign(messageListPort, port)
}
