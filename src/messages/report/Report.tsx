import { useState } from 'react'
import { toast } from 'react-toastify/unstyled'
import { ChannelTextArea } from '../../components/ChannelTextArea/ChannelTextArea'
import { Checkbox } from '../../components/Checkbox/Checkbox'
import { Dialog } from '../../components/Dialog/Dialog'
import { useService } from '../../services/service-look-up'
import type { ActionTarget } from '../actions/action-target'
import { OperationServices } from '../actions/operation-services'
import styles from './Report.module.css'

const REPORT_REASONS = [
  [11, '威胁辱骂'],
  [12, '低俗色情'],
  [13, '广告骚扰'],
  [14, '暴力血腥'],
  [15, '违法行为(赌博、诈骗、反动等)'],
  [16, '网络暴力'],
  [17, '诱导私下交易'],
  [18, '涉政不当内容'],
] as const

const LONGEST = 1000
/** Pixels. At its usual place the hint would be far from the dialog. */
const LOWER = 200

export function Report({ target, onClose }: { target: ActionTarget; onClose: () => void }) {
  const operations = useService(OperationServices)
  const [reasonType, setReasonType] = useState(0)
  const [reason, setReason] = useState('')

  const send = async () => {
    if (reasonType) return operations.reportMessage(target, { reason, reasonType })
    toast.info('请选择举报理由', { toastId: 'reason', style: { marginTop: LOWER } })
    return false
  }
  return (
    <Dialog
      open
      width={300}
      title="举报消息"
      okText="确定"
      cancelText="取消"
      okIsAsync
      onOk={send}
      onClose={onClose}
    >
      <div className={styles.reasons}>
        {REPORT_REASONS.map(([value, label]) => (
          <Checkbox
            key={value}
            label={label}
            checked={value === reasonType}
            onChange={(_event, isChecked) => setReasonType(isChecked ? value : 0)}
          />
        ))}
      </div>
      <ChannelTextArea
        value={reason}
        onChange={setReason}
        placeholder="详细描述举报的理由（可不填）"
        maxLen={LONGEST}
        showCount
      />
    </Dialog>
  )
}
