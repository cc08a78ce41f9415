/*
 * Writes five texts by lin into the notice room, from pinned rules to a mention, a room link, a
 * plain address and a line of linked pieces. Everything goes through say, whose calls run from
 * oldest to newest. The markup lives in the custom data and not in the text, so names in both
 * places have to agree.
 */
import { SubChannelType } from '#common/channel-kinds'
import { ZVIMElemType } from '#common/engines/im-records'
import { type Community, HOUR, type Message, MINUTE } from './community'
import { lin, xia } from './people'

const CHANNEL = 6100001
const ROOM = 7100001
const MEETING = { id: 7100003, name: '约局' }

const RULES = [
  '桌游小屋的几条约定，第一次来的朋友请读完：',
  '一、报名以后来不了，请在当天中午以前说一声，别让一桌人等一个人。',
  '二、规则没听懂就问，问几遍都行，讲规则的人也是这么学会的。',
  '三、零食放在旁边的小桌上，牌和版图怕油也怕水。',
  '四、玩完一起收拾，少一个配件，下一桌就开不了局。',
  '五、赢了别得意太久，输了别生气太久，周末还要见面的。',
  '六、十点以后小声一点，楼上住着一位要早起的面包师傅，他偶尔会送我们刚出炉的面包。',
  '七、带朋友来之前说一声，椅子只有十六把。',
  '八、想教大家一个新游戏，就在群里报个名字，我们每个月留一个晚上专门试新的。',
  '九、拍照前问一下桌边的人，不是每个人都想出现在照片里。',
  '十、场地费按人头平摊，当天结清，多出来的钱买卡套。',
].join('\n')

/** Everything that a text can hold. */
export function noticeBoard(community: Community): void {
  const { now, state } = community
  // Custom data is spread last, so a caller can replace the defaults, as the room link does with
  // msgMergeType. The message is returned so that the rules can be pinned as the same object that
  // was written.
  const say = (ago: number, text: string, customData: object = {}, atUserList: string[] = []) => {
    const message: Message = {
      uid: lin,
      time: now - ago,
      elements: [{ elemType: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT, text }],
      cloudCustomData: JSON.stringify({ msgMergeType: [1], atUserSource: 1, ...customData }),
      atUserList,
    }
    community.write(ROOM, message)
    return message
  }

  community.pin(ROOM, say(9 * HOUR, RULES))
  const hashUid = state.accounts[xia]?.hashUid ?? ''
  const nickname = '夏天的汽水'
  const channelNickname = '汽水（教新手）'
  // The text mentions xia by the channel nickname, while atUsers is keyed by the account nickname;
  // atUserOrder carries both and ties them together through hashUid.
  say(
    8 * HOUR,
    `这周由 @${channelNickname} 带新人[微笑][干杯]`,
    {
      atUsers: { [nickname]: hashUid },
      atUserOrder: [{ atType: 1, atIndex: 1, hashUid, nickname, channelNickname }],
    },
    [hashUid],
  )
  // Ids are strings here, unlike the numbers in the linked pieces further down.
  const anchor = {
    firstChannelId: String(CHANNEL),
    secondChannelId: String(MEETING.id),
    name: MEETING.name,
    type: String(SubChannelType.chat),
  }
  say(8 * HOUR - MINUTE, `想来的在#${MEETING.name} 里报名，先到先得[赞]`, {
    msgMergeType: [1, 6],
    linkTargetTopic: [anchor],
  })
  say(8 * HOUR - 2 * MINUTE, '路线和停车看这里：http://main.platform.invalid/topic/newcomers')
  // Read in order, the pieces form one sentence: 先翻一翻新人手册，再去闲聊大厅问。 Moving one breaks the sentence.
  say(7 * HOUR, '还有问题？', {
    hyperTextArr: [
      { type: 1, text: '先翻一翻', newLine: 0 },
      {
        type: 2,
        text: '新人手册',
        newLine: 0,
        webUrl: 'http://main.platform.invalid/topic/newcomers',
        openMode: 1,
      },
      { type: 1, text: '，再去', newLine: 0 },
      {
        type: 3,
        text: '闲聊大厅',
        firstChannelId: CHANNEL,
        secondChannelId: 7100002,
        secondChannelType: SubChannelType.chat,
      },
      { type: 1, text: '问。' },
    ],
  })
}
