import { useEffect, useEffectEvent, useSyncExternalStore } from 'react'
import { CommonServices } from '../../channels/common-services'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { notify } from '../../components/ToastHost/notify'
import { readBizData } from '../../messages/custom-data'
import { summaryOf } from '../../messages/message-kinds'
import { TextLine } from '../../messages/text/TextLine'
import { getSingleInstance } from '../../services/service-look-up'
import { textOf } from '../../values/foreign'
import { chatMessageService } from '../chat-message-service'
import type { ReplyRequest } from '../editor-state'
import styles from './ContentEditor.module.css'

/** Which message the text answers. */
export function Reply({ reply, onClose }: { reply: ReplyRequest; onClose: () => void }) {
  const { id, name, message } = reply
  const isRevoked = useSyncExternalStore(chatMessageService.subscribeUpdate, () =>
    chatMessageService
      .getData()
      .messageList.some(({ sequence, isRevoked }) => isRevoked && sequence === message.sequence),
  )
  const end = useEffectEvent(onClose)
  useEffect(() => {
    if (!isRevoked) return
    notify('info', '原消息被撤回～')
    end()
  }, [isRevoked])

  const shownName = getSingleInstance(CommonServices).getHashUidShowName(id) || name
  return (
    <div className={styles.reply}>
      <Icon type="zf" size={14} />
      <span className={styles.answered}>
        {shownName}:{' '}
        <TextLine text={textOf(readBizData(message).data.replyDes) || summaryOf(message)} />
      </span>
      <IconButton label="取消回复" onClick={onClose}>
        <Icon type="close" size={14} />
      </IconButton>
    </div>
  )
}
