import { useState } from 'react'
import { useNavigate } from 'react-router'
import { dot } from '../../analytics/dots'
import { read } from '../../channels/channel-api'
import { useLoaded } from '../../channels/useLoaded'
import { EndButton } from '../../components/Dialog/EndButton'
import { Icon } from '../../components/Icon/Icon'
import { Image } from '../../components/Image/Image'
import { Spin } from '../../components/Spin/Spin'
import { notify } from '../../components/ToastHost/notify'
import { getBridge } from '../../services/bridge'
import { SiteLink } from '../../signin/window/SiteLink'
import { thisShowing } from '../../subwindow/showing'
import { useLockFn } from '../../timing/useLockFn'
import styles from './create-channel.module.css'
import { foundOnce } from './found-once'
import { type NewChannel, NO_ANSWER, useNewChannel } from './new-channel'
import { useWindowSize } from './useWindowSize'

interface Template {
  templateId: number
  templateName: string
  templateDesc: string
  templatePcIcon?: string
  templateIcon?: string
}

/** The second step: the rooms that the channel begins with. */
export function SelectTemplate() {
  const [channel, update] = useNewChannel()
  const [list] = useLoaded(() => read<{ templateList?: Template[] }>('v3/first/templateList/v2'))
  const [isCreating, setCreating] = useState(false)
  const navigate = useNavigate()
  useWindowSize(522, 674)

  const create = useLockFn(async () => {
    if (!channel.templateId) return
    setCreating(true)
    await found(channel)
    setCreating(false)
  })
  return (
    <Spin show={isCreating} tips="创建中..." containerClassName={styles.busy}>
      <div className={styles.page} inert={isCreating}>
        <h1>请选择频道模板</h1>
        <p className={styles.subtitle}>选择模板，创建出您的专属频道</p>
        <Spin show={!list} hasBlack={false} containerClassName={styles.templates}>
          {list?.templateList?.map((template) => (
            <TemplateItem
              key={template.templateId}
              {...template}
              isChosen={template.templateId === channel.templateId}
              onChoose={() => update({ templateId: template.templateId })}
            />
          ))}
        </Spin>
        <footer>
          <p className={styles.terms}>
            创建即代表阅读并同意<SiteLink path="/cms/docs/service.shtml">服务声明</SiteLink>
          </p>
          <EndButton typeColor={0} onClick={() => navigate('/baseInfo', { replace: true })}>
            返回
          </EndButton>
          <EndButton data-dim={!channel.templateId || isCreating} onClick={create}>
            立即创建
          </EndButton>
        </footer>
      </div>
    </Spin>
  )
}

interface TemplateItemProps extends Template {
  isChosen: boolean
  onChoose: () => void
}

function TemplateItem({
  templateName,
  templateDesc,
  templatePcIcon,
  templateIcon,
  isChosen,
  onChoose,
}: TemplateItemProps) {
  return (
    <label className={styles.template}>
      <input type="radio" name="template" checked={isChosen} onChange={onChoose} />
      <Image src={templatePcIcon || templateIcon} />
      <span>
        <b>{templateName}</b>
        {templateDesc}
      </span>
      <Icon type={isChosen ? 'temp_selected' : 'temp_unselected'} size={20} />
    </label>
  )
}

/** Hands the new channel to the main window and closes this one, unless the founder already has. */
async function found(channel: NewChannel): Promise<void> {
  const showing = thisShowing()
  const { channelName, channelAvatarUrl, channelBannerUrl, templateId } = channel
  const isSuggested = channelName === channel.defaultChannelName
  const ext = {
    _template_id: String(templateId),
    _cover_type: channelBannerUrl ? '1' : '0',
    _com_id: isSuggested ? '0' : '1',
  }
  dot.click('200500J0100W', ext)

  const form = {
    firstChannelName: channelName,
    icon: channelAvatarUrl,
    banner: channelBannerUrl,
    templateId,
    defaultName: Number(isSuggested),
  }
  const reply = await foundOnce(form, showing)
  const isFounded = reply?.error === 0
  const firstChannelId = isFounded ? reply.data?.firstChannelId : undefined
  const details = firstChannelId
    ? await read<{ defaultSecondChannelId?: number }>('v3/first/basicInfo', { firstChannelId })
    : undefined
  if (showing.aborted) return
  if (!isFounded) {
    notify('error', reply ? reply.msg || '创建失败' : NO_ANSWER)
    return
  }
  getBridge('createChannel').windowBroadcast.sendMessage('channelCreateSuccess', {
    firstChannelId: String(firstChannelId ?? ''),
    secondChannelId: String(details?.data?.defaultSecondChannelId ?? ''),
  })
  api.closeWindow()
}
