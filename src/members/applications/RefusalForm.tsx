import { useState } from 'react'
import { ChannelTextArea } from '../../components/ChannelTextArea/ChannelTextArea'
import { Checkbox } from '../../components/Checkbox/Checkbox'
import styles from './UserValidationDialog.module.css'

export interface Refusal {
  refuseMsg: string
  /** He can't apply again. */
  isForGood: boolean
}

const LONGEST_REASON = 25

export function RefusalForm({ onChange }: { onChange: (refusal: Refusal) => void }) {
  const [refusal, setRefusal] = useState<Refusal>({ refuseMsg: '', isForGood: false })
  function change(changes: Partial<Refusal>) {
    const changed = { ...refusal, ...changes }
    setRefusal(changed)
    onChange(changed)
  }
  return (
    <div className={styles.refusal}>
      <ChannelTextArea
        placeholder="请填写拒绝理由"
        maxLen={LONGEST_REASON}
        useChannelComputeRule
        showCount
        autoSize
        filterWhiteSpace
        autoFocus
        onChange={(refuseMsg) => change({ refuseMsg })}
      />
      <Checkbox
        label="不再接受该用户的加入申请"
        checked={refusal.isForGood}
        onChange={(_event, isForGood) => change({ isForGood })}
      />
    </div>
  )
}
