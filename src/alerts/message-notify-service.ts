import { Subject, throttleTime } from 'rxjs'
import { URL_SOURCE } from '#common/url-source'
import { dot } from '../analytics/dots'
import { selectCurrentVisitChannelID } from '../channels/visit/current-visit'
import type { ImMessage } from '../im/im-records'
import { type NewMessageEvent, TimServices } from '../im/tim-services'
import { defaultLogger } from '../log/page-log'
import { appNavigate } from '../services/navigation'
import { getSingleInstance } from '../services/service-look-up'
import { Service } from '../signin/service-base'
import { reverseEscapeChar } from '../text/entities'
import { SoundManager } from '../voice/sound-manager'
import { SoundType } from '../voice/sounds'
import { selectVoiceChannelControl } from '../voice/voice-connection'
import { selectIsAppIsInBackend } from '../window/title-bar'
import { shouldAlert } from './alert-rules'
import { getChannelInfo } from './channel-info'
import { type TrayMessageSummary, transformMessageToTrayMessage } from './tray-text'

interface Notice {
  uid: string | number
  fid: number
  sid: number
  text: string
  sequence: number | undefined
}

const NOTICE_PAUSE = 3000

/** Tells the user of new messages while he doesn't see the window, as far as he wants to be told. */
export class MessageNotifyService extends Service {
  readonly #sounds = getSingleInstance(SoundManager)
  /** The place of the newest message that was heard of, by sub-channel. */
  readonly #newest = new Map<number, number>()
  readonly #notices$ = new Subject<Notice>()

  constructor() {
    super()
    getSingleInstance(TimServices).newMessage$.subscribe((event) => this.notifyNewMessage(event))
    this.#notices$
      .pipe(throttleTime(NOTICE_PAUSE, undefined, { leading: true, trailing: true }))
      .subscribe((notice) =>
        this.#notify(notice).catch((error) => defaultLogger.warn('No notice was shown', error)),
      )
  }

  notifyNewMessage({ fid, sid, messages }: NewMessageEvent): void {
    const news = messages.filter((message) => this.#isNews(sid, message))
    if (
      !selectIsAppIsInBackend(this.getState()) ||
      !this.getState().user.pcSetting.message_notify
    ) {
      api.toggleTaskFlicker(false)
      return
    }
    const alerts = news.flatMap((message) => this.#judge(fid, sid, message) ?? [])
    if (alerts.length === 0) return
    this.soundPlay()
    this.taskFlicker()
    const summaries = alerts.flatMap(({ summary }) => summary ?? [])
    const latest = summaries.at(-1)
    if (!latest) return
    this.pushTrayMessage(fid, sid, latest, summaries.length)
    this.notification(fid, sid, latest.text, latest.sequence)
  }

  soundPlay(): void {
    if (selectVoiceChannelControl(this.getState(), 'connectStatus') === 'connected') return
    this.#sounds.soundPlay(SoundType.新消息通知)
  }

  taskFlicker(): void {
    if (this.getState().user.pcSetting.taskbar_blinking) api.toggleTaskFlicker(true)
  }

  /** Of several messages the tray has the latest, and their number. */
  pushTrayMessage(fid: number, sid: number, summary: TrayMessageSummary, count = 1): void {
    const notice = {
      fid: String(fid),
      sid: String(sid),
      text: reverseEscapeChar(summary.text),
      type: summary.type,
      atSubjectName: reverseEscapeChar(summary.atSubjectName),
      seqId: String(summary.sequence ?? ''),
      count,
    }
    api.tray
      .pushTrayNotify(notice)
      .catch((error) => defaultLogger.warn('The tray took no notice', error))
  }

  /** One every few seconds: of those that come meanwhile only the last is shown. */
  notification(fid: number, sid: number, text: string, sequence?: number): void {
    this.#notices$.next({ uid: this.currentUid, fid, sid, text, sequence })
  }

  /** Topics also change when a message is withdrawn, or one comes from another device of the user's. */
  #isNews(sid: number, { sequence = 0, from, isRevoked }: ImMessage): boolean {
    const isNewer = sequence > (this.#newest.get(sid) ?? 0)
    if (isNewer) this.#newest.set(sid, sequence)
    return isNewer && !isRevoked && from !== this.getState().user.myUserInfo.timUid
  }

  /** What there is to say of a message that the user wants to be told of. */
  #judge(
    fid: number,
    sid: number,
    message: ImMessage,
  ): { summary?: TrayMessageSummary } | undefined {
    const { common, user } = this.getState()
    const channel = common.config.firstChannelConfig[fid]
    const reader = { timUid: user.myUserInfo.timUid, identityList: channel?.identityList ?? [] }
    try {
      const summary = transformMessageToTrayMessage(message, reader)
      if (shouldAlert(summary, channel, common.config.secondChannelConfig[sid])) return { summary }
    } catch (error) {
      defaultLogger.warn('A message that nobody is told of', error)
    }
    return undefined
  }

  async #notify({ uid, fid, sid, text, sequence }: Notice): Promise<void> {
    if (!this.#mayNotify(uid)) return
    const names = await getChannelInfo(fid, sid)
    if (!this.#mayNotify(uid)) return
    const report = (event_id: number) => {
      const ext = { _pinid: String(fid), _s_pinid: String(sid), _seq: String(sequence ?? '') }
      dot.report('200500K05001', event_id, ext)
    }
    report(3)
    const outcome = await api.messageNotification({
      group: `NewMessage-${names.firstChannelID}`,
      title: names.firstChannelName,
      body: `[${names.secondChannelName}] ${reverseEscapeChar(text)}`,
      icon: names.firstChannelHeadUrl,
    })
    if (outcome !== 'click') return
    report(1)
    const { firstChannelId, secondChannelId } = selectCurrentVisitChannelID(this.getState())
    if (firstChannelId === fid && secondChannelId === sid) return
    appNavigate(`/channel/${fid}/${sid}?source=${URL_SOURCE.频道系统消息通知}`)
  }

  /** The user may have opened the window meanwhile, or left. Only macOS has a switch of its own. */
  #mayNotify(uid: string | number): boolean {
    if (!selectIsAppIsInBackend(this.getState()) || uid !== this.currentUid) return false
    const { message_notify, system_notify } = this.getState().user.pcSetting
    return message_notify && (api.isMac() || system_notify)
  }
}
