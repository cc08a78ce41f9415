import { useMemo } from 'react'
import { getSingleInstance } from '../../services/service-look-up'
import { MessageServices } from '../text/message-services'
import { TextPayloadArray } from '../text/TextPayloadArray'
import type { Lottery } from './lottery'

/** What its publisher says of it. */
export function LotteryDesc({ lottery: { lotteryDesc } }: { lottery: Lottery }) {
  const { texSwitchPayloadArray } = useMemo(
    () => getSingleInstance(MessageServices).getSwitchTextPayloadData(lotteryDesc),
    [lotteryDesc],
  )
  return <TextPayloadArray array={texSwitchPayloadArray} />
}
