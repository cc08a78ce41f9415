import { HoverPanel } from '../../components/HoverPanel/HoverPanel'
import { Icon } from '../../components/Icon/Icon'
import { FAILED } from '../sign-in-reply'
import styles from './LoginErrorTip.module.css'
import { SiteLink } from './SiteLink'

/** What the platform answered. */
export interface ServerFailure {
  error: number
  data: unknown
}

interface LoginErrorTipProps extends Partial<ServerFailure> {
  /** What is wrong with the fields. */
  message: string
}

const WRONG_PASSWORD = 110018
const BANNED = 31
const AT_RISK = 130029

/** The line under a form that says why it doesn't go on. */
export function LoginErrorTip(props: LoginErrorTipProps) {
  return (
    <p role="alert" className={styles.line}>
      <Reason {...props} />
    </p>
  )
}

function Reason({ error = 0, data, message }: LoginErrorTipProps) {
  const text = typeof data === 'string' ? data : ''
  switch (Number(error)) {
    case 0:
      return message
    case WRONG_PASSWORD:
      return text || '账号或密码错误'
    case BANNED:
      return <Ban {...(data as Partial<BanDetails>)} />
    case AT_RISK:
      return (
        <>
          账号存在盗号风险，已限制本次登录，请通过
          <SiteLink path="/member/findpassword">找回密码</SiteLink>
          设置新的密码后登录
        </>
      )
    default:
      // A refusal for want of a captcha carries the captcha: whoever closed it knows why.
      return text || (data ? message : FAILED)
  }
}

interface BanDetails {
  reason: string
  operate_time: string
  expire_time: string
  feedback_url: string
}

function Ban({ reason, operate_time, expire_time, feedback_url }: Partial<BanDetails>) {
  return (
    <>
      账号已被封禁{' '}
      <HoverPanel label="封禁详情" trigger={<Icon type="tips" size={16} />}>
        <span>封禁原因： {reason}</span>
        <span>封禁时间： {operate_time}</span>
        <span>失效时间： {expire_time}</span>
        <span>
          如有疑问，请{' '}
          <a href={feedback_url} target="_blank" rel="noreferrer">
            提交自助系统
          </a>
        </span>
      </HoverPanel>
    </>
  )
}
