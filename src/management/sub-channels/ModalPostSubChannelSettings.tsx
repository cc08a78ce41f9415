import { sortBy } from 'es-toolkit'
import { selectGroupListOfFirstChannel } from '../../channels/rooms/groups'
import { useChannelDialog } from '../../channels/useChannelDialog'
import { ChannelNameInput } from '../../components/ChannelNameInput/ChannelNameInput'
import { ChannelSelect } from '../../components/ChannelSelect/ChannelSelect'
import { Dialog } from '../../components/Dialog/Dialog'
import { getStore } from '../../store/app-store'
import { Field } from './Field'
import styles from './fields.module.css'
import { KeyValueSelect } from './KeyValueSelect'

/** What the settings of a post room look like. Nothing in it can be changed. */
export function ModalPostSubChannelSettings() {
  const [request, close] = useChannelDialog(({ type, data }) =>
    type === 'SHOW_DIALOG' && data === 'DIALOG_POST_SUB_CHANNEL_SETTINGS' ? {} : undefined,
  )
  if (!request) return null
  const groups = selectGroupListOfFirstChannel(getStore().getState(), request.firstChannelId)
  const row = (label: string) => <KeyValueSelect key={label} label={label} value="全部" />
  return (
    <Dialog
      open
      width={510}
      title="帖子子频道设置"
      contentNoPadding
      okText="保存"
      cancelText="取消"
      onClose={close}
    >
      <div className={styles.form}>
        <Field name="子频道名称">
          <ChannelNameInput placeholder="请输入子频道名称" maxLimit={32} />
        </Field>
        <Field name="所属分组（选填）">
          <ChannelSelect
            modalName="postSubChannelGroup"
            label="所属分组（选填）"
            list={[
              { value: 0, text: '无' },
              ...sortBy(groups, [({ id }) => id])
                .filter(({ id }) => id !== 0)
                .map(({ id: value, name: text }) => ({ value, text })),
            ]}
            value={0}
            onChange={() => {}}
          />
        </Field>
        <Field name="内容来源（选填）">{['通过话题', '通过发布人'].map(row)}</Field>
        <Field name="子频道权限">{['谁可以看', '谁可以发言'].map(row)}</Field>
      </div>
    </Dialog>
  )
}
