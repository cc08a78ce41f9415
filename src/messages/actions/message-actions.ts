import { EnumBizType } from '#common/biz-types'
import { TYPES } from '#common/im/types'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import type { IconType } from '../../components/Icon/Icon'
import { notify } from '../../components/ToastHost/notify'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { getSingleInstance } from '../../services/service-look-up'
import { textOf } from '../../values/foreign'
import { isSticker, readBizData } from '../custom-data'
import { readLottery } from '../lotteries/lottery'
import { readSticker } from '../media/sticker'
import { messageListPort } from '../message-list-port'
import { showMessageDialog } from '../reactions/message-dialog'
import { showReactionPicker } from '../reactions/reaction-picker'
import { showReport } from '../report/report-message'
import { getLotteryPayload } from '../text/custom-payloads'
import type { ActionTarget } from './action-target'
import { namesOf, OperationServices } from './operation-services'
import { type Standing, toDoOf } from './standing'

/** The bar over a message that is pointed at, the menu of a right click, that of the bar's button. */
type Place = 'bar' | 'menu' | 'more'

export interface MessageAction {
  key: string
  label: string
  places: readonly Place[]
  /** In bars. */
  icon?: IconType
  isOffered: (standing: Standing, message: ActionTarget['message']) => boolean
  run: (target: ActionTarget) => unknown
  /** Its number in analytics. */
  code: number
  /** They don't hear when it is chosen. */
  hasNoClick?: true
}

const POPUPS: readonly Place[] = ['menu', 'more']
const always = () => true

/** In pixels: what of a row shows beside the picker, and how far that stays from its end. */
const ROW_START = 20
const ROW_END = 24

/** All that can be done with a message, in the order of the menus. */
const MESSAGE_ACTIONS: readonly MessageAction[] = [
  {
    key: 'emoji',
    label: '表态',
    places: ['bar', 'menu'],
    icon: 'emoji',
    isOffered: always,
    run: react,
    code: 10,
  },
  {
    key: 'reply',
    label: '回复',
    places: ['bar', 'menu'],
    icon: 'zf',
    isOffered: ({ maySpeak, isWaiting, isMuted }) => maySpeak && !isWaiting && !isMuted,
    run: ({ message }) => messageListPort.reply(message),
    code: 1,
  },
  {
    key: 'emojiDetail',
    label: '查看表态',
    places: POPUPS,
    isOffered: (_standing, { emojiList }) => Boolean(emojiList?.length),
    run({ message, firstChannelId, secondChannelId }) {
      const { ID, sequence: msgSeq } = message
      const payload = getLotteryPayload(message)
      const lottery = payload && readLottery(payload)
      showMessageDialog({ ID, msgSeq, firstChannelId, secondChannelId, lottery })
    },
    code: 9,
  },
  {
    key: 'recall',
    label: '撤回',
    places: POPUPS,
    isOffered: ({ isOwn, mayRevoke }) => isOwn || mayRevoke,
    run: revoke,
    code: 4,
  },
  {
    key: 'copy',
    label: '复制',
    places: POPUPS,
    isOffered: (_standing, message) =>
      message.type === TYPES.MSG_TEXT || readBizData(message).bizType === EnumBizType.Declare,
    run: copy,
    code: 2,
  },
  {
    key: 'collectEmoji',
    label: '添加为表情',
    places: POPUPS,
    isOffered: (_standing, message) => stickerIn(message) !== undefined,
    run({ message }) {
      const sticker = stickerIn(message)
      return sticker && getSingleInstance(OperationServices).colletEmoji(sticker)
    },
    code: 8,
  },
  {
    key: 'top',
    label: '置顶',
    places: POPUPS,
    isOffered: ({ mayPin, isPinned }) => mayPin && !isPinned,
    run: (target) => messageListPort.pin(namesOf(target)),
    code: 5,
  },
  {
    key: 'cancelTop',
    label: '取消置顶',
    places: POPUPS,
    isOffered: ({ mayPin, isPinned }) => mayPin && isPinned,
    run: (target) => messageListPort.unpin(namesOf(target)),
    code: 6,
  },
  {
    key: 'todo',
    label: '设为待办',
    places: POPUPS,
    isOffered: ({ mayPlan, isToDo }) => mayPlan && !isToDo,
    run: ({ message: { sequence } }) =>
      getSingleInstance(InteractServices).emit('SHOW_TODO_MODAL', { sequence }),
    code: 11,
  },
  {
    key: 'cancelTodo',
    label: '取消待办',
    places: POPUPS,
    isOffered: ({ mayPlan, isToDo }) => mayPlan && isToDo,
    run: cancelToDo,
    code: 11,
    hasNoClick: true,
  },
  {
    key: 'report',
    label: '举报',
    places: POPUPS,
    isOffered: ({ isOwn }) => !isOwn,
    run: showReport,
    code: 3,
  },
]

/** What the user can do with the message at this place now. */
export function offeredActions(
  place: Place,
  standing: Standing | undefined,
  message: ActionTarget['message'],
): MessageAction[] {
  if (!standing?.isMember || (place !== 'bar' && !standing.hasMenus)) return []
  return MESSAGE_ACTIONS.filter(
    ({ places, isOffered }) => places.includes(place) && isOffered(standing, message),
  )
}

/** Beside the message's row, if that is still there. */
function react(target: ActionTarget) {
  const row = document.querySelector(`#MessageList [data-id="${CSS.escape(target.message.ID)}"]`)
  if (!row) return
  const { right, top } = row.getBoundingClientRect()
  showReactionPicker(target, new DOMRect(0, top, right - ROW_END, ROW_START))
}

async function revoke(target: ActionTarget) {
  const content = '撤回后该条消息将无法恢复，确定撤回吗？'
  if ((await ask({ title: '提示', content, isDangerous: true })) !== 'ok') return
  await getSingleInstance(OperationServices).revokeMessage(target)
}

async function cancelToDo(target: ActionTarget) {
  const content = '结束后这条待办将不再继续收集'
  if ((await ask({ title: '结束待办', content, okText: '结束' })) !== 'ok') return
  const toDo = toDoOf(target.message)
  if (toDo) await getSingleInstance(OperationServices).cancelTodo(target, toDo.todoId)
}

const ORIGINAL = 0
const REDUCED = 2

/** What the user can keep as a sticker of his own. */
function stickerIn(message: ActionTarget['message']) {
  if (isSticker(message)) {
    const { id: faceId } = readSticker(message)
    return faceId ? { faceId } : undefined
  }
  if (message.type !== TYPES.MSG_IMAGE) return undefined
  const { imageInfoArray = [] } = message.payload ?? {}
  const picture = [REDUCED, ORIGINAL]
    .map((kind) => imageInfoArray.find(({ type }) => type === kind))
    .find(Boolean)
  const url = picture?.imageUrl || picture?.url
  return url ? { url } : undefined
}

async function copy({ message }: ActionTarget) {
  const { bizType, data } = readBizData(message)
  const text = bizType === EnumBizType.Declare ? textOf(data.ruleDesc) : message.payload?.text
  if (!text) return notify('warning', '不支持复制该类消息')
  await api.clipboard.copyText(text)
  notify('success', '复制成功')
}
