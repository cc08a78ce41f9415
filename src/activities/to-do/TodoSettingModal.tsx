import { useState } from 'react'
import { change } from '../../channels/channel-api'
import { Dialog } from '../../components/Dialog/Dialog'
import { Radio } from '../../components/Radio/Radio'
import { dc } from '../../messages/room-to-dos'
import styles from './ToDo.module.css'

interface TodoSettingModalProps {
  firstChannelId: number
  secondChannelId: number
  /** Of the message. */
  sequence: number
  onClose: () => void
}

/** Makes a to-do of a message. */
export function TodoSettingModal({ sequence, onClose, ...room }: TodoSettingModalProps) {
  const [times] = useState(() => dc.last('todoSettingConfig')?.todoTimeSelectList ?? [])
  const usual = times.find(({ defaultSelect }) => defaultSelect === 1) ?? times[0]
  const [endTime, setEndTime] = useState(usual?.todoTimeType ?? 1)
  const create = () => {
    const texts = { success: '设置成功', failure: '请求失败' }
    change('todo/create', { ...room, seqId: sequence, endTime }, texts)
  }
  return (
    <Dialog
      open
      model={false}
      title="提示"
      okText="确定"
      cancelText="取消"
      onOk={create}
      onClose={onClose}
    >
      将此条消息设为待办，并设置该待办到期时间：
      <div className={styles.times} role="radiogroup" aria-label="到期时间">
        {times.map(({ todoTimeType, todoTimeDesc }) => (
          <Radio
            key={todoTimeType}
            name="to-do-time"
            label={todoTimeDesc}
            value={todoTimeType}
            checked={todoTimeType === endTime}
            onChange={setEndTime}
          />
        ))}
      </div>
    </Dialog>
  )
}
