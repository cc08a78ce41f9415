import { type MouseEvent, type ReactNode, useState } from 'react'
import type { ApiEnvelope } from '#common/webapi/types'
import { dot } from '../../analytics/dots'
import { useCurrentUser } from '../../channels/me/membership'
import { Avatar } from '../../components/Avatar/Avatar'
import { Button } from '../../components/Button/Button'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { notify } from '../../components/ToastHost/notify'
import { openMemberPage } from '../../text/links'
import { useLockFn } from '../../timing/useLockFn'
import {
  APPLY_STATUS,
  formatApplyTime,
  type JoinApplyRecord,
  passApplication,
  refuseApplication,
} from './join-applications'
import { type Refusal, RefusalForm } from './RefusalForm'
import styles from './UserValidationDialog.module.css'

interface AcceptCardProps extends JoinApplyRecord {
  firstChannelId: number
  onPassOrReject: (decision: Partial<JoinApplyRecord>) => void
}

/** One application. */
export function AcceptCard({ firstChannelId, onPassOrReject, ...application }: AcceptCardProps) {
  const { applyId, uid, userHashId, userName, userAvator, applyTime, applyMsg } = application
  const { channelNickname, nickname } = useCurrentUser()
  const [isPending, setPending] = useState(false)
  const decision = { firstChannelId, uid, applyId }

  /** One request at a time. */
  const send = useLockFn(
    async (
      request: () => Promise<ApiEnvelope | undefined>,
      applyStatus: number,
      successToast: string,
    ) => {
      setPending(true)
      const reply = await request()
      setPending(false)
      if (reply?.error !== 0) {
        notify('info', reply?.msg || '网络异常，请稍后再试')
        return
      }
      notify('success', successToast)
      onPassOrReject({ applyId, uid, applyStatus, opUserName: channelNickname || nickname })
    },
  )

  const reportClick = (_click_results: string) =>
    dot.click('200500J01014', { _pinid: firstChannelId, _click_results })
  function pass({ detail }: MouseEvent) {
    // The second click of a double one would let in whoever has moved up.
    if (detail > 1) return
    reportClick('1')
    send(() => passApplication(decision), APPLY_STATUS.passed, '已通过')
  }
  async function refuse({ detail }: MouseEvent) {
    // The second click of a double one would ask again.
    if (detail > 1) return
    reportClick('2')
    let refusal: Refusal = { refuseMsg: '', isForGood: false }
    const answer = await ask({
      title: '拒绝加入申请',
      titleLeft: true,
      width: 516,
      reverseFooterButton: true,
      content: (
        <RefusalForm
          onChange={(changed) => {
            refusal = changed
          }}
        />
      ),
    })
    if (answer !== 'ok') return
    const { refuseMsg, isForGood } = refusal
    dot.click('200500J01015', { _pinid: firstChannelId, _com_id: isForGood ? '1' : '0' })
    const addToBlacklist = isForGood ? 1 : 0
    const request = () => refuseApplication({ ...decision, refuseMsg, addToBlacklist })
    send(request, APPLY_STATUS.refused, '已拒绝')
  }
  function openProfile() {
    dot.click('200500J01013', { _pinid: firstChannelId })
    if (userHashId) openMemberPage(userHashId)
  }

  const isOpen = application.applyStatus === APPLY_STATUS.pending && !application.applyExpired
  return (
    <article className={styles.card}>
      <button
        type="button"
        aria-label={`${userName}的主页`}
        className={styles.picture}
        onClick={openProfile}
      >
        <Avatar src={userAvator} size={40} alt="" />
      </button>
      <div className={styles.text}>
        <h3 data-hint={userName}>{userName}</h3>
        <time>申请时间：{formatApplyTime(applyTime)}</time>
        <p>{applyMsg}</p>
      </div>
      {isOpen ? (
        <div className={styles.buttons}>
          <Button typeColor={0} disabled={isPending} onClick={refuse}>
            拒绝
          </Button>
          <Button disabled={isPending} onClick={pass}>
            通过
          </Button>
        </div>
      ) : (
        <span className={styles.result}>{resultOf(application)}</span>
      )}
    </article>
  )
}

function resultOf({ applyStatus, applyExpired, opUserName }: JoinApplyRecord): ReactNode {
  if (applyExpired) return '已过期'
  if (applyStatus === APPLY_STATUS.passed) return `${opUserName ?? ''} 已通过`
  return (
    <>
      {opUserName} <b>已拒绝</b>
    </>
  )
}
