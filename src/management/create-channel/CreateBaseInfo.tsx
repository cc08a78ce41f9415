import { type SubmitEvent, useState } from 'react'
import { useNavigate } from 'react-router'
import { ChannelImageUpload } from '../../components/ChannelImageUpload/ChannelImageUpload'
import { ChannelInput } from '../../components/ChannelInput/ChannelInput'
import { EndButton } from '../../components/Dialog/EndButton'
import { Icon } from '../../components/Icon/Icon'
import { notify } from '../../components/ToastHost/notify'
import { checkStringSync } from '../../signin/bind-phone'
import { thisShowing } from '../../subwindow/showing'
import { getUnicodeLength } from '../../text/character-rule'
import { useLockFn } from '../../timing/useLockFn'
import styles from './create-channel.module.css'
import { NO_ANSWER, useNewChannel } from './new-channel'
import { LONGEST_NAME } from './suggested-name'
import { useWindowSize } from './useWindowSize'

const SHORTEST_NAME = 2

/** The first step: pictures and a name. */
export function CreateBaseInfo() {
  const [channel, update] = useNewChannel()
  const { channelName, channelAvatarUrl, channelBannerUrl, defaultChannelName, isInitial } = channel
  const [uploading, setUploading] = useState({ avatar: false, banner: false })
  const navigate = useNavigate()
  useWindowSize(608, channelAvatarUrl || channelBannerUrl ? 502 : 466)
  const isUploading = uploading.avatar || uploading.banner
  const isReady = Boolean(channelAvatarUrl && channelName) && !isUploading

  const goOn = useLockFn(async () => {
    const showing = thisShowing()
    const fault = findFault(channelName, channelAvatarUrl)
    if (fault) notify('info', fault)
    if (fault || isUploading) return
    const [isOk, message] = await checkStringSync(
      'firstChannelTitle',
      channelName,
      '频道名称包含敏感词',
    ).catch(() => [false, NO_ANSWER] as const)
    if (showing.aborted) return
    if (isOk) navigate('/selectTemplate', { replace: true })
    else notify('info', message)
  })

  return (
    <form
      className={styles.page}
      onSubmit={(event: SubmitEvent) => {
        event.preventDefault()
        goOn()
      }}
    >
      <h1>填写频道资料</h1>
      <div className={styles.pictures}>
        <section aria-label="频道头像">
          <h2>频道头像</h2>
          <ChannelImageUpload
            value={channelAvatarUrl}
            onChange={(address) => update({ channelAvatarUrl: address })}
            onUploading={(avatar) => setUploading((before) => ({ ...before, avatar }))}
            source="firstChannelIcon"
            fileWidth={512}
            fileHeight={512}
            fileSize={20}
            fileSelectorText="修改头像"
          />
        </section>
        <section aria-label="频道封面">
          <h2>
            频道封面
            <span className={styles.help} data-hint="显示在频道的子频道列表上方">
              <Icon type="cir-tip" size={14} />
            </span>
          </h2>
          <ChannelImageUpload
            value={channelBannerUrl}
            onChange={(address) => update({ channelBannerUrl: address })}
            onUploading={(banner) => setUploading((before) => ({ ...before, banner }))}
            source="firstChannelBanner"
            fileWidth={900}
            fileHeight={540}
            fileSize={20}
            fileSelectorText="修改封面"
          />
        </section>
      </div>
      <h2>频道名称</h2>
      <ChannelInput
        value={channelName}
        onChange={(text) => update({ channelName: text })}
        onFocus={() => {
          if (isInitial) update({ channelName: '', isInitial: false })
        }}
        placeholder="填写您的频道名称"
        maxLimit={LONGEST_NAME}
        useChannelComputeRule
        {...(channelName === defaultChannelName && {
          inputStyle: { color: 'var(--text-faint)' },
        })}
      />
      <footer>
        <EndButton typeColor={0} onClick={() => api.closeWindow()}>
          取消
        </EndButton>
        <EndButton type="submit" data-dim={!isReady}>
          下一步
        </EndButton>
      </footer>
    </form>
  )
}

function findFault(name: string, avatar: string): string {
  if (!name) return '请填写频道名称'
  if (!avatar) return '请上传频道头像'
  return getUnicodeLength(name.trim(), true) < SHORTEST_NAME ? '频道名称不能少于两个字' : ''
}
