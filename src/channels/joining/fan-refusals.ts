import { streamDot } from '../../analytics/dots'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { getSetting } from '../../services/settings'
import { openLink } from '../../text/links'

type Id = number | string

interface LiveRoomOwner {
  fid: Id
  fName: string
  /** The live room. */
  rid: Id
  nickName: string
}

/** Refusals that a visit to the streamer's live room can lift. */
export const FAN_REFUSAL = { notDiamondFan: 20033, noFanBadge: 20030, noDiamond: 20021 } as const

const TEXTS: Record<number, { title: string; content: string }> = {
  [FAN_REFUSAL.noFanBadge]: {
    title: '非粉丝牌用户',
    content: '你可进入主播直播间—聊天tab—礼物浮层—选择办卡后，即可加入频道，解锁更多子频道玩法。',
  },
  [FAN_REFUSAL.noDiamond]: {
    title: '非钻粉用户',
    content: '你可进入主播直播间—点击钻粉tab—成为钻粉后，即可加入频道，解锁更多子频道玩法。',
  },
}

/** Where the refusal was met. */
type Source = '1' | '2'
const CLICK_CODES = {
  cancel: '11010220A001',
  ok: '11010220A002',
  closed: '11010220A003',
  gone: undefined,
}

/** Nothing where the code is no such refusal; else whether the user goes to the live room. */
export async function explainFanRefusal(
  { error, msg }: { error: number; msg?: string },
  { fid, source, signal }: { fid: Id; source: Source; signal?: AbortSignal },
): Promise<boolean | undefined> {
  const texts = TEXTS[error]
  if (!texts) return undefined
  const send = (action_code: string, event_id: number) =>
    streamDot.report(action_code, event_id, { _pinid: fid, _source: source })
  send('11010220A', 2)
  const answer = await ask(
    {
      title: texts.title,
      content: msg || texts.content,
      okText: '进入直播间',
      cancelText: '我知道了',
    },
    signal,
  )
  const code = CLICK_CODES[answer]
  if (code) send(code, 1)
  return answer === 'ok'
}

/** Diamond fans only. */
export async function showDiamondDialog({ fid, fName, rid, nickName }: LiveRoomOwner) {
  const ext = { _pinid: String(fid), _pin_name: fName, _rid: String(rid), _nickname: nickName }
  streamDot.expose('20010220300G', ext)
  const answer = await ask({
    width: 380,
    title: '仅钻粉可加入',
    content: '开通TA的钻粉后可进入钻粉专属频道',
    okText: '确定',
    cancelText: '取消',
  })
  if (answer !== 'ok') return
  streamDot.click('20010220300H', ext)
  openLink(`${getSetting('MAIN_URL')}/${rid}?diamond_op=1`)
}
