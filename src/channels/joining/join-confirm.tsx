import type { ApiEnvelope } from '#common/webapi/types'
import { dot } from '../../analytics/dots'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { notify } from '../../components/ToastHost/notify'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'
import { change } from '../channel-api'
import type {} from '../dialog-events'
import { JoinQuestion } from './JoinQuestion'

type Id = number | string

/** How a channel takes new members: at once, after a review, or for the right answer. */
export const ACCESS = { open: 1, review: 2, question: 3 } as const

export interface JoinMethod {
  firstChannelId: Id
  userSide: { accessTypeId: number; question?: string }
  /** Whether an application of the user waits already. */
  existValidApply?: boolean
}

/** Tells the user why not; true where he left for the live room. */
type RefusalHandler = (reply: ApiEnvelope) => Promise<boolean>

interface Form {
  heading: string
  placeholder: string
  maxLen: number
  tip?: string
  emptyToast: string
  /** The request's name for what was typed. */
  field: 'verifyMsg' | 'answer'
  report: (fid: Id, reply?: ApiEnvelope) => void
}

const send = (action_code: string, ext: object) => dot.click(action_code, { ...ext })

const forms: Record<number, (question: string) => Form> = {
  [ACCESS.review]: () => ({
    heading: '发送验证信息，管理员审核通过后可加入',
    placeholder: '请输入申请理由',
    maxLen: 30,
    emptyToast: '申请理由不能为空',
    field: 'verifyMsg',
    report: (fid, reply) => !reply && send('200500J0100Z', { _pinid: String(fid) }),
  }),
  [ACCESS.question]: (question) => ({
    heading: `问题: ${question}`,
    placeholder: '请填写正确答案',
    maxLen: 12,
    tip: '* 回答正确即可加入频道',
    emptyToast: '答案不能为空',
    field: 'answer',
    report: (fid, reply) =>
      reply &&
      send('200500J01010', { _pinid: String(fid), _click_results: reply.error === 0 ? '2' : '1' }),
  }),
}

const NO_ANSWER = '网络异常，请稍后再试'

/** Without an answer this is a refusal like others. */
async function apply(data: object): Promise<ApiEnvelope> {
  const failure = { error: -1, msg: NO_ANSWER } as ApiEnvelope
  return (await change('accessApply/apply/create', data, null)) ?? failure
}

/** Asks what the channel wants to know, and applies. Nothing where the user gave up. */
export async function joinConfirm(
  { firstChannelId, userSide }: JoinMethod,
  onRefused: RefusalHandler,
): Promise<ApiEnvelope | undefined> {
  const { accessTypeId: applyType, question = '' } = userSide
  if (applyType === ACCESS.open) {
    const reply = await apply({ firstChannelId, applyType })
    if (reply.error !== 0) await onRefused(reply)
    return reply
  }
  const form = forms[applyType]?.(question)
  return form && askAndApply(firstChannelId, applyType, form, onRefused)
}

/**
 * The same for whoever has nothing to add to refusals: the server's words are told.
 * @offered
 */
export const acceptJoinChannel = (method: JoinMethod): Promise<ApiEnvelope | undefined> =>
  joinConfirm(method, async ({ msg }) => {
    // Whoever joins at once was asked nothing: only the caller hears of the refusal.
    if (method.userSide.accessTypeId !== ACCESS.open) notify('info', msg || NO_ANSWER)
    return false
  })

async function askAndApply(
  firstChannelId: Id,
  applyType: number,
  { emptyToast, field, report, ...fields }: Form,
  onRefused: RefusalHandler,
): Promise<ApiEnvelope | undefined> {
  let text = ''
  let accepted: ApiEnvelope | undefined
  const joined = new AbortController()
  const events = getSingleInstance(InteractServices)
    .get$()
    .subscribe(({ type, data }) => {
      if (type !== 'CLOSE_BY_CHANNEL_JOINED' || data.inside !== 1) return
      if (data.firstChannelId === Number(firstChannelId)) joined.abort()
    })
  await ask(
    {
      title: '加入频道申请',
      titleLeft: true,
      width: 518,
      content: (
        <JoinQuestion
          {...fields}
          onChange={(typed) => {
            text = typed
          }}
        />
      ),
      okIsAsync: true,
      async onOk() {
        if (!text) {
          notify('info', emptyToast)
          return false
        }
        report(firstChannelId)
        const reply = await apply({ firstChannelId, applyType, [field]: text })
        report(firstChannelId, reply)
        if (reply.error !== 0) return onRefused(reply)
        accepted = reply
        return true
      },
    },
    joined.signal,
  )
  events.unsubscribe()
  return accepted
}
