import { pczvsub } from '../analytics/pczvsub'
import { selectGroupBySubChannelId } from '../channels/sub-channel-views'
import { selectSubChannelInfoById } from '../channels/sub-channels'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { useAppSelector } from '../store/app-hooks'
import { getStore } from '../store/app-store'
import { readCustomData } from './custom-data'
import styles from './MessageRow.module.css'
import type { MessageBodyProps } from './message-bodies'
import { messageListPort } from './message-list-port'

/** What can be done with the message under the pointer, by those who may write in its room. */
export function OperationPanel({ message, firstChannelId, secondChannelId }: MessageBodyProps) {
  const mayWrite = useAppSelector(
    ({ permissionReducer }) => permissionReducer.lv2ChannelPermissionData.chatSpeak,
  )
  if (!mayWrite || message.status !== 'success') return null
  const reply = () => {
    reportReply({ message, firstChannelId, secondChannelId })
    messageListPort.reply(message)
  }
  return (
    <div className={styles.operations}>
      <IconButton label="回复" onClick={reply}>
        <Icon type="zf" size={16} />
      </IconButton>
    </div>
  )
}

const KINDS: Record<string, string> = {
  TIMTextElem: '1',
  TIMImageElem: '2',
  TIMFaceElem: '2',
  TIMVideoFileElem: '3',
  TIMCustomElem: '5',
}
const WITH_ANCHOR = '4'
const REPLY = '1'

function reportReply({
  message,
  firstChannelId,
  secondChannelId,
}: Omit<MessageBodyProps, 'origin'>) {
  const state = getStore().getState()
  const hasAnchor = readCustomData(message).linkTargetTopic?.length
  const type = selectSubChannelInfoById(state, secondChannelId)?.secondChannelType
  pczvsub({
    action_code: '200500J0100M',
    event_id: 1,
    type: 1,
    ext: {
      _pinid: String(firstChannelId),
      _s_pinid: String(secondChannelId),
      _m_id: message.ID,
      _m_type: hasAnchor ? WITH_ANCHOR : KINDS[message.type ?? ''],
      _act_type: REPLY,
      _group_id: String(selectGroupBySubChannelId(state, secondChannelId) ?? ''),
      _zpindao_type: String(type ?? ''),
    },
  })
}
