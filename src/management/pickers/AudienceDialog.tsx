import { useState } from 'react'
import { ChannelRadioGroup } from '../../components/ChannelRadioGroup/ChannelRadioGroup'
import { Checkbox } from '../../components/Checkbox/Checkbox'
import { Dialog } from '../../components/Dialog/Dialog'
import { reverseEscapeChar } from '../../text/entities'
import styles from './AudienceDialog.module.css'
import {
  ALWAYS_INCLUDED_GROUP_TYPES,
  type AudienceParams,
  isSameGroup,
  withAlwaysIncluded,
} from './audience'

const [EVERYBODY, CHOSEN] = ['0', '1'] as const

export function AudienceDialog(props: AudienceParams & { onClose: () => void }) {
  const { title, totalGroups, initSelects, onConfirm, onClose } = props
  const [selection, setSelection] = useState(() => withAlwaysIncluded(props))
  const [mode, setMode] = useState<string>(initSelects.length > 0 ? CHOSEN : EVERYBODY)
  return (
    <Dialog
      open
      width={370}
      height={468}
      title={title}
      hasFooterLine
      okText="保存"
      cancelText="取消"
      onOk={() => onConfirm(mode === EVERYBODY ? [] : selection)}
      onClose={onClose}
    >
      <ChannelRadioGroup
        label={title}
        radioList={[
          { value: EVERYBODY, text: '全部' },
          { value: CHOSEN, text: '身份组用户' },
        ]}
        value={mode}
        onChange={setMode}
      />
      {mode === CHOSEN && (
        <div className={styles.groups}>
          {totalGroups.map((group) => {
            const others = selection.filter((each) => !isSameGroup(each, group))
            const isChosen = others.length < selection.length
            return (
              <Checkbox
                key={group.identityGroupId ?? ''}
                label={reverseEscapeChar(group.name)}
                checked={isChosen}
                disabled={ALWAYS_INCLUDED_GROUP_TYPES.includes(group.type)}
                onChange={() => setSelection(isChosen ? others : [...others, group])}
              />
            )
          })}
        </div>
      )}
    </Dialog>
  )
}
