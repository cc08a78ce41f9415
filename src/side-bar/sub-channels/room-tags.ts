import { isVoiceType } from '#common/channel-kinds'
import type { SecondChannelInfo } from '../../channels/sub-channels'

const MOST_TAGS = 3
const GROUP_PREFIX = '__kImSDK_MesssageAtCustom__I_'

/** Who is mentioned, in the numbers of the IM service. */
const AT = { all: 2, group: 4, allAndGroup: 6 } as const
const ME_TYPES = [1, 3, 5, 7]

export interface Mention {
  atType?: number
  atTypeArray?: number[]
  atCustomList?: string[]
}

interface TagSources {
  room: SecondChannelInfo
  mentions: readonly Mention[] | undefined
  /** The name of an identity group, as people read it. */
  groupName: (id: string) => string | undefined
  areGroupsLoading: boolean
  wasLotteryShown: boolean
}

/** What a room wants to say under its name, the most important first. */
export function toTags(sources: TagSources): string[] {
  const { todoFlag, hasSignGift, lotteryStatus } = sources.room
  return [
    todoFlag ? '[有待办]' : '',
    hasSignGift === 2 ? '[@我签到领礼包]' : '',
    toMentionTag(sources),
    lotteryStatus && !sources.wasLotteryShown ? '[正在抽奖]' : '',
  ]
    .filter(Boolean)
    .slice(0, MOST_TAGS)
}

function toMentionTag({ room, mentions, groupName, areGroupsLoading }: TagSources): string {
  const last = mentions?.at(-1)
  if (!last || isVoiceType(room.secondChannelType) || !room.inside || room.needPassword) return ''
  if (last.atTypeArray?.some((type) => ME_TYPES.includes(type))) return '[有人@我]'
  if (last.atType === AT.group || last.atType === AT.allAndGroup) {
    const name = groupName(last.atCustomList?.[0]?.replace(GROUP_PREFIX, '') ?? '')
    if (name) return `[@${name}]`
    return areGroupsLoading ? '' : '[有人@我]'
  }
  return last.atType === AT.all ? '[@所有人]' : ''
}
