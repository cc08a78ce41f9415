/*
 * Holds a message while the host is still working on it. The constructor fills in a native record;
 * the host can take a copy, change it and hand it back, and the draft for the platform is made
 * from whichever record is current.
 */
import { randomInt } from 'node:crypto'
import type { ImMessage } from '#common/engines/im'
import {
  type NativeElement,
  type NativeIMMessage,
  ZVIMMessagePriority,
  ZVIMMessageStatus,
} from '#common/engines/im-records'
import { toPlain } from '#common/im/native-records'
import type { Draft } from '#common/im/protocol'

/**
 * Node's randomInt needs a range below 2 ** 48. Numbers of this size are also exact in a double,
 * so they survive the way to bigint and back.
 */
const LARGEST_RANDOM = 2 ** 48 - 1

/** A message on its way out. Its random number names it until the platform has given it an id. */
export class OutgoingMessage implements ImMessage {
  #record: NativeIMMessage

  constructor(element: NativeElement, now: bigint, sender: string, atUserList: string[] = []) {
    // The lower bound keeps 0 out and the upper one is exclusive. One draw fills two fields: 7
    // becomes msgID '7' and random 7n.
    const random = randomInt(1, LARGEST_RANDOM)
    this.#record = {
      msgID: String(random),
      seq: 0n,
      random: BigInt(random),
      sender,
      nickName: '',
      faceURL: '',
      timestamp: now,
      clientTs: now,
      priority: ZVIMMessagePriority.ZVIM_PRIORITY_DEFAULT,
      status: ZVIMMessageStatus.ZVIM_MSG_STATUS_BORN,
      groupID: '',
      groupAtUserList: atUserList,
      elemList: [element],
    }
  }

  ToNormalIMMessage(): NativeIMMessage {
    // A deep copy: changing it has no effect on what is sent until it comes back through
    // UpdateMessage.
    return structuredClone(this.#record)
  }

  UpdateMessage(record: NativeIMMessage): void {
    this.#record = record
  }

  draftFor(topicId: string, priority: number): Draft {
    // Topic and priority come from the caller, so the record's own groupID and priority play no
    // part in the draft.
    const { random, clientTs, groupAtUserList, cloudCustomData, elemList } = this.#record
    return {
      topicId,
      priority,
      random: Number(random),
      clientTime: Number(clientTs),
      atUserList: groupAtUserList,
      cloudCustomData: toPlain(cloudCustomData) ?? '',
      elements: toPlain(elemList),
    }
  }
}
