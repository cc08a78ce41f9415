import { Service } from '../services/service-base'

/** The chat list of the open sub-channel, which has no messages to show yet. */
export class ChatContentServices extends Service {
  /** Drops the list and what it listens to. */
  clear(): void {}

  initSubscribe(_secondChannelId: number): void {}

  /** Forgets in all sub-channels which messages stand under one header. */
  clearAllMsgMergeData(): void {}
}
