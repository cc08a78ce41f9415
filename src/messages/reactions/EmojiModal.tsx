import type { ComponentType } from 'react'
import { Dialog } from '../../components/Dialog/Dialog'
import { useDialogRequest } from '../../services/dialog-bus/useDialogRequest'
import { LotteryTab } from '../lotteries/LotteryTab'
import { WinnersTab } from '../lotteries/WinnersTab'
import { EmojiModalTab, type MessageTabProps } from './message-dialog'
import { ReactionTab } from './ReactionTab'
import styles from './ReactionTab.module.css'

const { CHECK_DECLARE, CHECK_LOTTERY, LOTTERY_WINNER_LIST } = EmojiModalTab

const TABS: Record<EmojiModalTab, ComponentType<MessageTabProps>> = {
  [CHECK_DECLARE]: ReactionTab,
  [CHECK_LOTTERY]: LotteryTab,
  [LOTTERY_WINNER_LIST]: WinnersTab,
}

/** What is to be known of one message beside its content. */
export function EmojiModal() {
  const [request, close] = useDialogRequest(({ type, data }) => {
    if (type === 'SHOW_DECLARE') return data
    return type === 'CLOSE_DECLARE' ? null : undefined
  })
  if (!request) return null
  const { entryType = CHECK_DECLARE, ID, lottery } = request
  const Tab = TABS[entryType]
  return (
    <Dialog
      open
      model={false}
      width={500}
      showTitle={false}
      showFooter={false}
      contentNoPadding
      onClose={close}
    >
      {lottery && entryType !== LOTTERY_WINNER_LIST && (
        <h2 className={styles.title}>{entryType}</h2>
      )}
      <Tab key={`${entryType} ${ID} ${lottery?.lotteryId}`} request={request} close={close} />
    </Dialog>
  )
}
