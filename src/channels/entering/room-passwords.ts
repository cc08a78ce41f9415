import type { ApiEnvelope } from '#common/webapi/types'
import { askForText, modalConfirm } from '../../components/ConfirmDialog/modal-confirm'
import { notify } from '../../components/ToastHost/notify'
import { startAppListening } from '../../store/app-store'
import { userLeft } from '../../store/per-user'
import { userHttp } from '../../webapi/http'

interface Check {
  /** Tells the user why it was refused. */
  showDialog?: boolean
  /** A known password is tried again, before its user speaks. */
  preview?: boolean
}

/** Lets into rooms that ask for a password. An accepted one is known until its user leaves. */
export class RoomPasswords {
  readonly #accepted = new Map<number, string>()

  constructor() {
    startAppListening({ actionCreator: userLeft, effect: () => this.#accepted.clear() })
  }

  /** Whether the user may enter. Nothing more happens once the signal is aborted. */
  async enter(
    secondChannelId: number,
    { isVoice, signal }: { isVoice: boolean; signal?: AbortSignal },
  ): Promise<'known' | 'typed' | false> {
    const known = this.#accepted.get(secondChannelId)
    if (known && (await this.check(secondChannelId, known, { preview: isVoice }))) return 'known'
    const answer = await askForText(
      {
        title: '请输入口令',
        okIsAsync: true,
        onOk: (password) => this.check(secondChannelId, password, { showDialog: true }),
      },
      signal,
    )
    return answer === 'ok' && 'typed'
  }

  async check(
    secondChannelId: number,
    password: string,
    { showDialog = false, preview = false }: Check = {},
  ): Promise<boolean> {
    const reply = await userHttp
      .post('/japi/channel/pc/second/preCheck', {
        secondChannelId,
        password,
        preview: preview ? 1 : 0,
      })
      .catch(() => undefined)
    // A reply that doesn't say it is 0 is none that opens a door.
    const { error } = (reply?.originResponse.data ?? {}) as Partial<ApiEnvelope>
    if (Number(error ?? -1) === 0) {
      this.#accepted.set(secondChannelId, password)
      return true
    }
    if (!reply) notify('info', '网络异常，请稍后再试')
    else if (showDialog) modalConfirm({ title: '提示', content: reply.msg, noCancel: true })
    return false
  }
}
