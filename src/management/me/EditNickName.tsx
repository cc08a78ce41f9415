import { Fragment, useEffect, useId, useState } from 'react'
import { change, read } from '../../channels/channel-api'
import { ChannelServices } from '../../channels/channel-services'
import { useChannelNickName } from '../../channels/me/membership'
import { useMyFirstChannelInfoByID } from '../../channels/me/my-user-data'
import { ChannelNameInput } from '../../components/ChannelNameInput/ChannelNameInput'
import field from '../../components/ChannelNameInput/ChannelNameInput.module.css'
import { useMeasured } from '../../components/ChannelNameInput/useMeasured'
import { Dialog } from '../../components/Dialog/Dialog'
import { Spin } from '../../components/Spin/Spin'
import { useFieldText } from '../../components/useFieldText'
import { useService } from '../../services/service-look-up'
import { useDraft } from '../useDraft'
import styles from './EditNickName.module.css'
import { joinParts, splitByRule } from './nickname-parts'

const LONGEST = 24
const SCALE = 0.5
/** Milliseconds. Whoever gets no rule by then can do without it. */
const PATIENCE = 5000

interface EditNickNameProps {
  firstChannelId: number
  onClose: () => void
}

export function EditNickName({ firstChannelId, onClose }: EditNickNameProps) {
  const channelServices = useService(ChannelServices)
  const rule = useNicknameRule(firstChannelId)
  // Whoever saved before his name is known would lose it.
  const example = useMyFirstChannelInfoByID(firstChannelId)?.ready ? rule : undefined
  const saved = useChannelNickName(firstChannelId)
  const [nickname, setNickname] = useDraft(saved)
  const form = useId()
  const parts = splitByRule(nickname, example ?? '')

  async function save() {
    const channelNickname = (parts ? joinParts(parts) : nickname).trimStart()
    const fields = { firstChannelId, nickname: channelNickname }
    const reply = await change('member/setFirstChannelNickname', fields, '修改')
    if (reply?.error !== 0) return false
    channelServices.updateOneForUserFirstChannel(firstChannelId, { channelNickname })
    return true
  }
  return (
    <Dialog
      open
      width={510}
      title="我在本频道的资料"
      okText="确定"
      cancelText="取消"
      contentNoPadding
      okBtnDisabled={example === undefined}
      okForm={form}
      okIsAsync
      onOk={save}
      onClose={onClose}
    >
      <form id={form} className={styles.content} onSubmit={(event) => event.preventDefault()}>
        <h3>频道昵称</h3>
        {example && <p>请按照昵称规则输入，例如：{example}</p>}
        {example === undefined ? (
          <Spin show hasBlack={false} />
        ) : parts ? (
          <Parts
            parts={parts}
            example={example}
            onChange={(changed) => setNickname(changed.join('-'))}
          />
        ) : (
          <ChannelNameInput
            defaultValue={saved}
            onChange={(text) => setNickname(text.replaceAll('-', ''))}
            placeholder="给自己起个响亮的名字吧~"
            maxLimit={LONGEST}
            customScaleNum={SCALE}
            measure={channelServices.calcTextLength}
            autoFocus
          />
        )}
      </form>
    </Dialog>
  )
}

/** An example of how members call themselves, which is empty without a rule; nothing until then. */
function useNicknameRule(firstChannelId: number): string | undefined {
  const [example, setExample] = useState<string>()
  useEffect(() => {
    const path = 'member/getFirstChannelNicknameRule'
    read<{ nicknameExample?: string }>(path, { firstChannelId }, { timeout: PATIENCE }).then(
      (reply) => setExample((reply?.error === 0 && reply.data?.nicknameExample) || ''),
    )
  }, [firstChannelId])
  return example
}

interface PartsProps {
  parts: string[]
  example: string
  onChange: (parts: string[]) => void
}

function Parts({ parts, example, onChange }: PartsProps) {
  const channelServices = useService(ChannelServices)
  const measured = useMeasured(parts.join(''), channelServices.calcTextLength)
  const length = Math.floor(measured * SCALE)
  const places = example.split('-')
  return (
    <div className={`${field.field} ${styles.parts}`} data-full={length >= LONGEST * SCALE}>
      {parts.map((part, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a part is what stands at its place
        <Fragment key={index}>
          {index > 0 && '-'}
          <Part
            value={part}
            placeholder={places[index] ?? ''}
            onChange={(text) => onChange(parts.with(index, text))}
          />
        </Fragment>
      ))}
      <output className={field.counter}>
        {length} / {LONGEST * SCALE}
      </output>
    </div>
  )
}

interface PartProps {
  value: string
  placeholder: string
  onChange: (text: string) => void
}

function Part({ value, placeholder, onChange }: PartProps) {
  const keep = (typed: string) => typed.trimStart().replaceAll('-', '')
  const text = useFieldText({ value, keep, onChange })
  return <input {...text} placeholder={placeholder} aria-label={placeholder} />
}
