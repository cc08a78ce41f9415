import { DataCenter } from '../../store/data-center'

const KEY = 'LOCAL_STORAGE_LOTTERY_ID'

type Sequence = number | string
type Shown = Record<string, Sequence>

const read = () => (DataCenter.localStorage.get(KEY) ?? {}) as Shown

/** Whether the user has been led to this lottery. 300 and "300" differ, as the records have them. */
export const lotterySeqIsShowed = (secondChannelId: number | string, sequence?: Sequence) =>
  Boolean(sequence) && read()[secondChannelId] === sequence

export function lotterySeqSetCache(secondChannelId: number | string, sequence: Sequence): void {
  DataCenter.localStorage.set(KEY, { ...read(), [secondChannelId]: sequence })
}
