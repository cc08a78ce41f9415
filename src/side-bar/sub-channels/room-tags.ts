import { isVoiceType } from '#common/channel-kinds'
import type { SecondChannelInfo } from '../../channels/rooms/sub-channels'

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

/** The identity group that it mentions, and not its reader himself. */
export function mentionedGroup({ atType, atTypeArray, atCustomList }: Mention = {}) {
  const isOfGroup = atType === AT.group || atType === AT.allAndGroup
  if (!isOfGroup || atTypeArray?.some((type) => ME_TYPES.includes(type))) return undefined
  return atCustomList?.[0]?.replace(GROUP_PREFIX, '') ?? ''
}

type Room = Pick<
  SecondChannelInfo,
  'secondChannelType' | 'todoFlag' | 'hasSignGift' | 'lotteryStatus' | 'inside' | 'needPassword'
>

interface TagSources {
  room: Room
  /** The latest one. */
  mention: Mention | undefined
  /** Of the mentioned identity group, as far as it is known. */
  groupName: string | undefined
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

function toMentionTag({ room, mention, groupName, areGroupsLoading }: TagSources): string {
  if (!mention || isVoiceType(room.secondChannelType) || !room.inside || room.needPassword)
    return ''
  if (mentionedGroup(mention) !== undefined) {
    if (groupName) return `[@${groupName}]`
    return areGroupsLoading ? '' : '[有人@我]'
  }
  if (mention.atTypeArray?.some((type) => ME_TYPES.includes(type))) return '[有人@我]'
  return mention.atType === AT.all ? '[@所有人]' : ''
}
