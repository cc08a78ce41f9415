import { ZVIMMessageStatus } from '#common/engines/im-records'

/** Page names of the engine's message status; others stay numbers. */
export const PCS2IM_STATUS: Partial<Record<number, string>> = {
  [ZVIMMessageStatus.ZVIM_MSG_STATUS_SEND_SUCC]: 'success',
  [ZVIMMessageStatus.ZVIM_MSG_STATUS_SEND_FAIL]: 'fail',
}

export const PriorityValue: Partial<Record<number, string>> = {
  1: 'High',
  2: 'Normal',
  3: 'Low',
  4: 'Lowest',
}

/** Of an outgoing message, which may name it by number or by name. */
export function priorityOf(priority: string | number | undefined): string {
  const isName = Object.values(PriorityValue).includes(`${priority}`)
  return isName ? `${priority}` : (PriorityValue[Number(priority)] ?? 'Normal')
}

export const PdConversationType = { INVALID: 0, C2C: 1, GROUP: 2, SYSTEM: 3 } as const

/** Page names of conversation kinds, by the engine's numbers and by name. */
export const ConversationTypeServer: Partial<Record<string | number, string | 0>> = {
  Invalid: 0,
  0: 'Invalue',
  1: 'C2C',
  C2C: 'C2C',
  2: 'GROUP',
  GROUP: 'GROUP',
  3: '@TIM#SYSTEM',
  '@TIM#SYSTEM': '@TIM#SYSTEM',
}
