import { firstValueFrom } from 'rxjs'
import { EnumBizType } from '#common/biz-types'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { notify } from '../../components/ToastHost/notify'
import type { SystemNotice } from '../../im/im-observables'
import { TimServices } from '../../im/tim-services'
import type { ChatListMessage } from '../../messages/chat-list-message'
import { ImagePreviewServices } from '../../messages/viewer/image-preview-services'
import { LatestLoad } from '../../services/latest-load'
import { getSingleInstance } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { Service } from '../../signin/service-base'
import { userHttp } from '../../webapi/http'
import { patience } from '../../webapi/patience'
import { requestServices } from '../chat-content-request-services'
import { keysOf } from '../page-enrichment'
import { previewOf } from '../room-pictures'
import { pinDots } from './pin-dots'
import { asMessage } from './pinned-message'
import { type TopMessageRecord, topMessageSlice } from './top-message'

export interface Room {
  firstChannelId: number
  secondChannelId: number
}

/** A message of a room. */
interface Pin extends Room {
  msgSeq: number
}

interface HistoryPage {
  total?: number
  topMsgLogList?: TopMessageRecord[]
}

const PATH = '/japi/channel/ext/pc/chat'
const PAGE_SIZE = 20

const { actions } = topMessageSlice

/** Knows the pinned messages of the open room, and changes them. */
export class TopMessageServices extends Service {
  readonly #current = new LatestLoad()
  readonly #history = new LatestLoad()

  /** Notices only say that something has changed: the server is asked what. */
  follow(room: Room): () => void {
    const tim = getSingleInstance(TimServices)
    const { secondChannelId } = room
    const isHere = (notice: SystemNotice) => notice.secondChannelId === secondChannelId
    const onNotice = (kind: EnumBizType, act: (notice: SystemNotice) => void) =>
      tim.getSYSObservable(kind).subscribe((notice) => isHere(notice) && act(notice))
    const loadCurrent = () => this.getCurrent(room)
    const subscriptions = [
      // The messages are there before the room's view is.
      getSingleInstance(StreamServices).subscribe('LIST_READY_DONE', loadCurrent, { replay: 1 }),
      onNotice(EnumBizType.SetTopChanged, loadCurrent),
      onNotice(EnumBizType.TopMessage, loadCurrent),
      onNotice(EnumBizType.CardAnalysisNotice, ({ msgSeq }) => this.#renew(Number(msgSeq))),
      tim.getObservable('mmsg', secondChannelId).subscribe((records) => {
        for (const { sequence } of records) if (sequence) this.#renew(sequence)
      }),
    ]
    return () => {
      for (const subscription of subscriptions) subscription.unsubscribe()
      this.#current.end()
      this.#history.end()
      this.dispatch(actions.reset())
    }
  }

  async getCurrent(room: Room): Promise<void> {
    const isWanted = this.#current.start()
    const reply = await userHttp
      .get<{ currentTopMsg?: TopMessageRecord | null }>(`${PATH}/topMsgList`, {
        params: room,
        options: patience,
      })
      .catch(() => undefined)
    if (!isWanted()) return
    const msgSeq = Number(reply?.data?.currentTopMsg?.msgSeq)
    if (reply?.error === 0) this.dispatch(actions.updateCurrent(msgSeq ? { msgSeq } : undefined))
    const messages = reply?.error === 0 ? await this.#fetch(msgSeq ? [msgSeq] : []) : undefined
    if (isWanted()) this.dispatch(actions.updateCurrentData(messages))
  }

  /** Lists the earlier pins anew. */
  loadHistory(room: Room): Promise<void> {
    this.dispatch(actions.resetHistory())
    return this.loadMore(room)
  }

  async loadMore(room: Room): Promise<void> {
    const isWanted = this.#history.start()
    this.dispatch(actions.setHistoryStatus('loading'))
    const page = await this.#fetchPage(room)
    if (!isWanted()) return
    this.dispatch(page ? actions.addHistoryPage(page) : actions.setHistoryStatus('failed'))
  }

  toggleTopPanelStatus(): void {
    this.dispatch(actions.toggleTopPanelStatus())
  }

  closeExpandPanel(): void {
    if (this.getState().topMessage.topPanelStatus !== 0) this.toggleTopPanelStatus()
  }

  closeBar(secondChannelId: number): void {
    this.dispatch(actions.closeBar(secondChannelId))
  }

  /** Asks whether to pin a message, and says what becomes of earlier pins. */
  async checkSetTop(pin: Pin): Promise<void> {
    const reply = await userHttp
      .get<{ currentTopMsgSeq?: number | null; isTopMsgLog?: boolean }>(`${PATH}/checkTopMsg`, {
        params: pin,
      })
      .catch(() => undefined)
    if (reply?.error !== 0) {
      notify('error', reply?.msg || '请求失败')
      return
    }
    const { currentTopMsgSeq, isTopMsgLog } = reply.data ?? {}
    const replaces = Boolean(currentTopMsgSeq)
    const kind = isTopMsgLog ? '3' : replaces ? '2' : '1'
    pinDots.asked(pin, kind)
    const isMeant = await isConfirmed(
      isTopMsgLog
        ? '该消息历史已被设为置顶，是否重复设置'
        : replaces
          ? '是否替换当前置顶消息？'
          : '确定要设为置顶吗？',
    )
    pinDots.answered(pin, isMeant ? (replaces ? '2' : '1') : kind, isMeant)
    if (!isMeant || !(await post('top', pin, '发布置顶成功'))) return
    const { secondChannelId: room, msgSeq } = pin
    this.dispatch(actions.reopenBar({ room, msgSeq }))
  }

  async cancelTop(pin: Pin, isFromPanel = false): Promise<void> {
    if (!isFromPanel) pinDots.asked(pin, '4')
    const isMeant = await isConfirmed('是否取消置顶？')
    if (isFromPanel) pinDots.answeredInPanel(pin, '1', isMeant)
    else pinDots.answered(pin, '4', isMeant)
    if (isMeant) await post('cancelTop', pin, '已取消置顶')
  }

  async removeTopMsgLog(pin: Pin): Promise<void> {
    const isMeant = await isConfirmed('是否移除消息？')
    pinDots.answeredInPanel(pin, '2', isMeant)
    if (!isMeant || !(await post('removeTopMsgLog', pin, '已移除历史置顶'))) return
    if (requestServices.secondChannelId === pin.secondChannelId) {
      this.dispatch(actions.delSeq(pin.msgSeq))
    }
  }

  /** Opens the viewer with the pinned pictures. */
  showImagePreview(id: string): void {
    const { currentTopMsgData: current, topMessageList } = this.getState().topMessage
    const pinned = current ? [current, ...topMessageList] : topMessageList
    getSingleInstance(ImagePreviewServices).showImagePreview(previewOf(pinned, id))
  }

  async #fetchPage(room: Room) {
    const page = Math.floor(this.getState().topMessage.topMsgSeq.length / PAGE_SIZE) + 1
    const params = { ...room, page, size: PAGE_SIZE }
    const reply = await userHttp
      .get<HistoryPage>(`${PATH}/topMsgLogList`, { params, options: patience })
      .catch(() => undefined)
    if (reply?.error !== 0) return undefined
    const { total = 0, topMsgLogList = [] } = reply.data ?? {}
    const topMsgSeq = topMsgLogList.map(({ msgSeq }) => Number(msgSeq))
    const messages = await this.#fetch(topMsgSeq)
    return messages && { topMsgSeq, messages, total: Number(total) }
  }

  async #renew(sequence: number): Promise<void> {
    const { currentTopMsg, topMsgSeq } = this.getState().topMessage
    if (currentTopMsg?.msgSeq !== sequence && !topMsgSeq.includes(sequence)) return
    const [message] = (await this.#fetch([sequence])) ?? []
    if (message) this.dispatch(actions.renewMessage(message))
  }

  /** Nothing where one of them can't be had now. */
  async #fetch(sequences: readonly number[]): Promise<ChatListMessage[] | undefined> {
    const answers = await Promise.all(
      sequences.map((sequence) =>
        firstValueFrom(requestServices.getMessageDataBySeq(sequence), { defaultValue: undefined }),
      ),
    )
    if (answers.includes(undefined)) return undefined
    const found = answers.flatMap((messages) => messages ?? []).map(asMessage)
    const { emoSeqList: _, ...cards } = keysOf(found)
    const listData = await firstValueFrom(
      requestServices.getHistoryMergeData({ ...cards, listData: found }),
    )
    return [...listData]
  }
}

const isConfirmed = async (content: string) => (await ask({ title: '提示', content })) === 'ok'

/** Whether it worked, which the user is told as well. */
async function post(name: string, pin: Pin, successToast: string): Promise<boolean> {
  const options = { showToast: true, successToast }
  const reply = await userHttp.post(`${PATH}/${name}`, pin, { options }).catch(() => undefined)
  if (!reply) notify('error', '请求失败')
  return reply?.error === 0
}
