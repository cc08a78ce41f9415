import { type SubmitEvent, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { ChannelInput } from '../../components/ChannelInput/ChannelInput'
import { EndButton } from '../../components/Dialog/EndButton'
import { notify } from '../../components/ToastHost/notify'
import { bindPhoneNumber } from '../../signin/window/binding/binding-requests'
import { thisShowing } from '../../subwindow/showing'
import { useLockFn } from '../../timing/useLockFn'
import styles from './create-channel.module.css'
import { SendValidateCode } from './SendValidateCode'
import { useWindowSize } from './useWindowSize'

/** Where the page was entered from. */
const BIND_PHONE_FROM = { Bind: 'bind', CreateChannel: 'createChannel' } as const

/** Stands before the first step for those who have no phone yet. */
export function BindPhoneNumber() {
  const [phone, setPhone] = useState('')
  const [code, setCode] = useState('')
  /** The number that got the code, and that the code binds. */
  const [recipient, setRecipient] = useState<string>()
  const [isBinding, setBinding] = useState(false)
  const [search] = useSearchParams()
  const navigate = useNavigate()
  useWindowSize(576, 334, true)
  const isForChannel = search.get('from') === BIND_PHONE_FROM.CreateChannel

  const bind = useLockFn(async () => {
    if (!phone || !code) return
    if (phone !== recipient) {
      notify('info', '请先获取验证码')
      return
    }
    const showing = thisShowing()
    setBinding(true)
    const { isOk, msg } = await bindPhoneNumber(code)
    setBinding(false)
    if (showing.aborted) return
    if (!isOk) {
      notify('error', msg)
      return
    }
    notify('success', '绑定成功')
    if (isForChannel) navigate('/baseInfo', { replace: true })
    else api.closeWindow()
  })

  return (
    <form
      className={styles.page}
      onSubmit={(event: SubmitEvent) => {
        event.preventDefault()
        bind()
      }}
    >
      <h1>{isForChannel ? '请绑定手机后创建频道' : '绑定手机号'}</h1>
      <div className={styles.phone}>
        <h2>手机号</h2>
        <ChannelInput
          value={phone}
          onChange={setPhone}
          placeholder="请输入手机号"
          filterWhiteSpace
        />
        <h2>验证码</h2>
        <ChannelInput
          value={code}
          onChange={setCode}
          placeholder="请输入验证码"
          filterWhiteSpace
          suffix={<SendValidateCode phone={phone} onSent={setRecipient} />}
        />
      </div>
      <footer>
        <EndButton typeColor={0} onClick={() => api.closeWindow()}>
          取消
        </EndButton>
        <EndButton type="submit" data-dim={!phone || !code || isBinding}>
          {isBinding ? '绑定中...' : '立即绑定'}
        </EndButton>
      </footer>
    </form>
  )
}
