import MenuItem from '@mui/material/MenuItem'
import { useState } from 'react'
import { FORBID_VOICE_DURATIONS, FORBID_VOICE_REASONS } from '#common/bans'
import { Dialog } from '../../components/Dialog/Dialog'
import { Select } from '../../components/Select/Select'
import { postWithToasts } from '../member-requests'
import styles from './bans.module.css'
import type { BannedMember } from './ForbidVoiceHost'

const OTHER_REASON = 6
const A_MINUTE = 60

interface ModalForbidVoiceProps {
  member: BannedMember
  onClose: () => void
}

export function ModalForbidVoice({ member, onClose }: ModalForbidVoiceProps) {
  const { firstChannelId, hashUid, name } = member
  const [reason, setReason] = useState(OTHER_REASON)
  const [timePeriod, setTimePeriod] = useState(A_MINUTE)
  const fields = { firstChannelId, hashUid, reason, timePeriod }
  return (
    <Dialog
      open
      width={310}
      title="禁言"
      okText="确定"
      cancelText="取消"
      okIsAsync
      onOk={() => postWithToasts('identityGroup/member/ban', fields, { success: '禁言成功' })}
      onClose={onClose}
    >
      <dl className={styles.fields}>
        <dt>用户</dt>
        <dd data-hint={name}>{name}</dd>
        <dt id="ban-reason">原因</dt>
        <dd>
          <Choice
            label="ban-reason"
            of={FORBID_VOICE_REASONS}
            value={reason}
            onChange={setReason}
          />
        </dd>
        <dt id="ban-duration">时长</dt>
        <dd>
          <Choice
            label="ban-duration"
            of={FORBID_VOICE_DURATIONS}
            value={timePeriod}
            onChange={setTimePeriod}
          />
        </dd>
      </dl>
    </Dialog>
  )
}

interface ChoiceProps {
  label: string
  of: readonly { key: number; label: string }[]
  value: number
  onChange: (value: number) => void
}

const Choice = ({ label, of: options, value, onChange }: ChoiceProps) => (
  <Select fullWidth size="small" labelId={label} value={value} onChange={onChange}>
    {options.map((option) => (
      <MenuItem key={option.key} value={option.key}>
        {option.label}
      </MenuItem>
    ))}
  </Select>
)
