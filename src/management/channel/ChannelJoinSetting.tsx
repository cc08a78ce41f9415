import { type ReactNode, useState } from 'react'
import { ChannelType } from '#common/channel-kinds'
import { dot } from '../../analytics/dots'
import { change, newestOf, read } from '../../channels/channel-api'
import { ChannelServices } from '../../channels/channel-services'
import { useFirstChannelInfoByID } from '../../channels/current-channel'
import { useLoaded } from '../../channels/useLoaded'
import { ChannelTextArea } from '../../components/ChannelTextArea/ChannelTextArea'
import { Icon } from '../../components/Icon/Icon'
import { Spin } from '../../components/Spin/Spin'
import { useService } from '../../services/service-look-up'
import { sleep } from '../../timing/sleep'
import { useLockFn } from '../../timing/useLockFn'
import { PageTitle } from '../PageTitle'
import { useChanges } from '../useChanges'
import styles from './ChannelJoinSetting.module.css'

interface JoinRule {
  accessTypeId: number
  question?: string
  answer?: string
}

const FREELY = 1
const REVIEWED = 2
const BY_ANSWER = 3
/** Milliseconds until the next save may begin. */
const REST = 200

const textOf = ({ accessTypeId, question = '', answer = '' }: JoinRule) =>
  [accessTypeId, question, answer].join('_')

/** How others become members of a channel. */
export function ChannelJoinSetting({ firstChannelId }: { firstChannelId: number }) {
  const channelServices = useService(ChannelServices)
  const { type } = useFirstChannelInfoByID(firstChannelId)
  const load = () => read<{ managerSide?: JoinRule }>('accessApply/type/query', { firstChannelId })
  const [loaded, reload] = useLoaded(load)
  const saved = loaded?.managerSide
  const { changes, edit, reset, settle } = useChanges(saved)
  const [isSaving, setSaving] = useState(false)
  const rule = saved && { ...saved, ...changes }

  const save = useLockFn(async () => {
    setSaving(true)
    // Only the whole rule can be saved, with what other managers have changed.
    const newest = await newestOf(load())
    if (newest) await saveRule({ ...newest.managerSide, ...changes })
    await sleep(REST)
    setSaving(false)
  })
  async function saveRule({ accessTypeId: applyType, question, answer }: Partial<JoinRule>) {
    const reply = await change(
      'accessApply/type/update',
      { firstChannelId, applyType, ...(applyType === BY_ANSWER && { question, answer }) },
      '保存',
    )
    // It may have been saved all the same.
    if (!reply) await reload()
    if (reply?.error !== 0) return
    dot.click('200500J0M', { _pinid: String(firstChannelId), _com_id: String(applyType) })
    // With the review comes the entry for it in the side bar.
    channelServices.getLv1ChannelInfo(firstChannelId, true)
    if (await reload()) settle()
  }
  if (!rule) {
    return (
      <>
        <PageTitle>频道加入设置</PageTitle>
        <Spin show hasBlack={false} />
      </>
    )
  }
  const method = (accessTypeId: number) => ({
    selected: Number(rule.accessTypeId) === accessTypeId,
    onSelect: () => edit({ accessTypeId }),
  })
  return (
    <>
      <PageTitle
        isChanged={textOf(rule) !== textOf(saved)}
        isSaving={isSaving}
        onReset={reset}
        onSave={save}
      >
        频道加入设置
      </PageTitle>
      <div role="radiogroup" aria-label="频道加入设置" className={styles.methods}>
        <JoinMethodItem
          label={type === ChannelType.diamond ? '钻粉用户可加入' : '允许任何人加入'}
          {...method(FREELY)}
        />
        <JoinMethodItem label="发送验证消息并由管理员审核" {...method(REVIEWED)} />
        <JoinMethodItem
          label="正确回答问题加入"
          {...method(BY_ANSWER)}
          renderContent={() => (
            <>
              <JoinText
                label="问题"
                maxLen={20}
                value={rule.question}
                onChange={(question) => edit({ question })}
              />
              <JoinText
                label="答案"
                maxLen={12}
                value={rule.answer}
                onChange={(answer) => edit({ answer })}
              />
            </>
          )}
        />
      </div>
    </>
  )
}

interface JoinMethodItemProps {
  label: string
  selected: boolean
  onSelect: () => void
  renderContent?: () => ReactNode
}

function JoinMethodItem({ label, selected, onSelect, renderContent }: JoinMethodItemProps) {
  return (
    <div className={styles.method} data-selected={selected}>
      <label className={styles.choice}>
        <input type="radio" name="join-method" checked={selected} onChange={onSelect} />
        <Icon type={selected ? 'temp_selected' : 'temp_unselected'} />
        {label}
      </label>
      {selected && renderContent?.()}
    </div>
  )
}

interface JoinTextProps {
  label: string
  maxLen: number
  value: string | undefined
  onChange: (text: string) => void
}

const JoinText = ({ label, maxLen, value = '', onChange }: JoinTextProps) => (
  <ChannelTextArea
    label={label}
    placeholder={`请输入${label}, 最大支持${maxLen}字`}
    value={value}
    onChange={onChange}
    maxLen={maxLen}
    showCount
    autoSize
    isSmall
    useChannelComputeRule
    filterWhiteSpace
    filterEmoji
  />
)
