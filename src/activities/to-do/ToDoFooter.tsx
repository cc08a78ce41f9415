import dayjs from 'dayjs'
import { useEffect, useState } from 'react'
import { CommonServices } from '../../channels/common-services'
import { useGetMemberInfo } from '../../channels/me/membership'
import { EndButton } from '../../components/Dialog/EndButton'
import { Icon } from '../../components/Icon/Icon'
import { useService } from '../../services/service-look-up'
import { remainingTime } from './remaining-time'
import styles from './ToDo.module.css'
import { ToDoStatus } from './to-do-list'

export interface ToDoDetail {
  /** 0 while it is open, 1 after its deadline, 2 and 3 when a manager has ended it. */
  status: number
  /** The user's own. */
  userStatus: number
  /** Seconds since 1970, as the next. */
  endTime: number
  stopTime?: number
  /** Who ended it. */
  stopHashUid?: string
  channelNickname?: string
  stopNickName?: string
  /** Sequence of its message. */
  seqId: number
}

interface ToDoFooterProps {
  detail: ToDoDetail
  manages: boolean
  isConfirming: boolean
  confirm: () => void
  end: () => void
}

const OPEN = 0
const OVER = 1

/** When it ends and what can be done until then, or how it has ended. */
export function ToDoFooter({ detail, manages, isConfirming, confirm, end }: ToDoFooterProps) {
  const left = useSecondsUntil(detail.endTime)
  const isOpen = detail.status === OPEN
  if (!isOpen || left <= 0) return <EndText {...detail} status={isOpen ? OVER : detail.status} />
  return (
    <div className={styles.footer}>
      {manages && (
        <EndButton typeColor={0} onClick={end}>
          结束
        </EndButton>
      )}
      <span className={styles.left}>
        <Icon type="clock" size={16} />
        {remainingTime(left)} 后结束
      </span>
      {detail.userStatus === ToDoStatus.done ? (
        <EndButton typeColor={2} disabled>
          您已确认
        </EndButton>
      ) : (
        <EndButton loading={isConfirming} onClick={confirm}>
          确认
        </EndButton>
      )}
    </div>
  )
}

function EndText({ status, endTime, stopTime = 0, stopHashUid = '', ...names }: ToDoDetail) {
  const cached = useGetMemberInfo(stopHashUid)?.channelNickname
  const who = cached || names.channelNickname || names.stopNickName || '管理员'
  const time = dayjs.unix(status === OVER ? endTime : stopTime).format('MM-DD HH:mm')
  return (
    <p className={styles.footer}>
      {status === OVER ? `${time} 已结束` : `${who}\u00a0${time} 结束了该待办`}
    </p>
  )
}

function useSecondsUntil(end: number): number {
  const { serverNow } = useService(CommonServices)
  const [now, setNow] = useState(serverNow)
  useEffect(() => {
    const clock = setInterval(() => setNow(serverNow()), 1000)
    return () => clearInterval(clock)
  }, [serverNow])
  return end - Math.floor(now / 1000)
}
