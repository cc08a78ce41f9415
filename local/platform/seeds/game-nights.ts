/*
 * Writes 600 messages into one room by going round a few short talks with changing speakers, games
 * and days. The loop in gameNights decides when a talk starts and which notices go before it,
 * while RoomTalk writes the messages and remembers them in order. A message's sequence is taken to
 * be its place in that memory plus one, and replies, pins and lottery notices point at others
 * through it. This holds only while messages are written from oldest to newest and no other seed
 * puts earlier ones into the room.
 */
import { EnumBizType } from '#common/biz-types'
import { ZVIMElemType } from '#common/engines/im-records'
import { groupsOf } from '../identity-groups'
import { messageIdOf } from '../im/ids'
import { type Community, DAY, HOUR, type Message, MINUTE } from './community'
import { admin, lin, xia, ye } from './people'

const CHANNEL = 6100001
const ROOM = 7100003
const COUNT = 600
/**
 * Bounds both ways of pinning. Rounds 1, 4 and so on to 67 keep 23 messages quietly, and rounds
 * 20, 45 and 70 pin three more with a notice.
 */
const LAST_PIN = 70

/** Who says it, by his part in the talk. Lines of one part in a row come shortly after each other. */
type Line = [part: 0 | 1 | 2, text: string]

const GAMES = [
  '卡坦岛',
  '璀璨宝石',
  '阿瓦隆',
  '农场主',
  '七大奇迹',
  '花砖物语',
  '狼人杀',
  '展翅翱翔',
]
const DAYS = ['周六', '周日', '周五晚上', '周三晚上']

/** Where GAME and DAY stand, each round of talks has another game and another day. */
const TALKS: Line[][] = [
  [
    [0, 'DAY有人想玩GAME吗？'],
    [1, '我可以'],
    [1, '不过要八点以后'],
    [2, '算我一个，我带零食。'],
    [0, '那就三个了'],
    [0, '还差一位'],
    [1, '我问问室友，他上次说想学来着。'],
    [0, '好，名单我先记上。'],
  ],
  [
    [2, 'GAME的扩展到了！'],
    [2, '盒子比我想的大一圈'],
    [0, '快带来看看'],
    [1, '规则书有中文吗？'],
    [2, '有，就是译得有点绕，我这两天先读一遍，到时候讲给大家听，省得又像上次那样边翻边玩。'],
    [1, '辛苦了'],
    [0, '那DAY就开这个。'],
  ],
  [
    [1, '今天的GAME谁赢了？我走得早。'],
    [0, '别问了'],
    [0, '最后一轮被翻盘，差两分。'],
    [2, '嘿嘿'],
    [2, '承让承让'],
    [1, '下次我也要坐你旁边偷学。'],
    [2, '学费是一杯奶茶。'],
    [1, '成交'],
  ],
  [
    [0, '提醒一下，DAY的局改到七点半开始。'],
    [0, '想蹭晚饭的可以六点来，楼下新开了一家面馆。'],
    [2, '面馆好吃吗'],
    [1, '牛肉面可以，小菜一般。'],
    [2, '那我六点到'],
    [1, '我也是'],
  ],
  [
    [1, '第一次玩GAME，需要提前看什么吗？'],
    [0, '不用，看个十分钟的视频就够了。'],
    [2, '或者什么都不看，直接来，第一局当教学。'],
    [1, '好的'],
    [1, '那我DAY直接到'],
    [0, '门禁密码到了打电话给我就行。'],
    [2, '记得带现金，AA场地费，一个人十五。'],
  ],
  [
    [2, '有人看到我的骰子吗？蓝色的那颗。'],
    [0, '上次在沙发底下找到过一颗'],
    [0, '不过是红的'],
    [1, '蓝的在我这，夹在GAME的盒子里带回来了。'],
    [2, '太好了'],
    [1, 'DAY还你'],
  ],
  [
    [0, '统计一下DAY的人数，来的回个1。'],
    [1, '1'],
    [2, '1'],
    [1, '还有我朋友，算两个。'],
    [0, '那就是四个，正好一桌。'],
    [2, 'GAME还是老样子？'],
    [0, '先GAME，晚了再换轻一点的。'],
  ],
]

/** A long talk of several days, with all that a list of messages can hold. */
export function gameNights(community: Community): void {
  const { now, state } = community
  const room = new RoomTalk(community)
  // Without a membership the fallback is now, which no round reaches, so ye is neither welcomed
  // nor heard.
  const joined = state.members[CHANNEL]?.[ye]?.joinedAt ?? now
  const firstDay = new Date(now - 11 * DAY).setHours(10, 0, 0, 0)

  // Stops two short of COUNT to leave room for the closing lines that are written after the loop.
  for (let round = 0; room.length < COUNT - 2; round++) {
    // Nine rounds a day, 80 minutes apart, from 10:00 to 20:40. Round 84 is the last and starts on
    // the tenth day at 14:00, well before the closing lines of five hours ago.
    const start = firstDay + Math.floor(round / 9) * DAY + (round % 9) * 80 * MINUTE
    const isYeThere = start > joined
    if (isYeThere && !room.hasWelcomed) room.welcome(ye, start)
    if (round === 4) room.setNameRule(start)
    if (round % 25 === 20 && round <= LAST_PIN) room.pin(start)
    if (round % 30 === 28) room.drawLottery(start)
    // Both lists hold at least three people, so the three parts of a talk fall to three different
    // speakers. The round shifts who takes which part: in round 5 with four people, part 0 goes to
    // index 5 % 4 = 1, xia.
    const people = isYeThere ? [ye, xia, lin, admin] : [lin, xia, admin]
    const lines = TALKS[round % TALKS.length] ?? []
    lines.forEach(([part, text], index) => {
      const uid = people[(part + round) % people.length] ?? lin
      // Checked for each line, because a talk may reach the limit midway; round 84 gets to say one
      // line only.
      const isLast = room.length >= COUNT - 2
      if (!isLast) room.say(uid, start + index * 50_000, fill(text, round))
      // Must follow say, since keep takes whatever was said last, here the opening line of the
      // talk.
      if (index === 0 && round < LAST_PIN && round % 3 === 1) room.keep()
    })
  }
  room.say(lin, now - 5 * HOUR, '周六八点，四人局，还差一位。')
  room.say(xia, now - 5 * HOUR + MINUTE, '算我一个，我可能晚到十分钟。')
  // Pins were gathered oldest first and are handed over newest first. Since reverse turns the list
  // in place, nothing may be pinned through room after this.
  community.pin(ROOM, ...room.pinned.reverse())
}

/**
 * Steps of 3 through eight games meet each one before any comes back. Round 7 takes game 21 % 8 =
 * 5 and day 7 % 4 = 3, so its first line reads 周三晚上有人想玩花砖物语吗？ Only the first GAME and the first
 * DAY of a line are replaced.
 */
const fill = (text: string, round: number) =>
  text
    .replace('GAME', GAMES[(round * 3) % GAMES.length] ?? '')
    .replace('DAY', DAYS[round % DAYS.length] ?? '')

/** Messages in the order of their sequences, so that they can point at each other. */
class RoomTalk {
  hasWelcomed = false
  /** Oldest pin first. */
  readonly pinned: Message[] = []
  /**
   * Holds notices too, with an empty text, because they take up a sequence like any other message.
   */
  #said: { text: string; message: Message }[] = []

  constructor(private community: Community) {}

  get length(): number {
    return this.#said.length
  }

  say(uid: number, time: number, text: string): void {
    const { state } = this.community
    // Groups are read at the moment of writing, so later changes to them don't reach the tags of
    // messages already said.
    const showTagList = groupsOf(state, CHANNEL)
      .filter(({ showsTag, memberUids }) => showsTag && memberUids.includes(uid))
      .map(({ id }) => id)
    const place = this.length
    // The place decides the extras. Place 12 and each thirteenth after it reply to the message two
    // before; place 35 and each forty-first after it are recalled. Who recalled it depends on the
    // place too: 35 by its own sender, 117 by lin, as 117 divides by 3.
    this.#add(uid, time, text, {
      elements: [{ elemType: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT, text }],
      cloudCustomData: JSON.stringify({
        msgMergeType: [1],
        showTagList,
        ...(place % 13 === 12 && { messageReply: this.#quote(place - 2) }),
        ...(place % 41 === 35 && { recall: this.#recall(place % 3 === 0 ? lin : uid) }),
      }),
      ...(place % 41 === 35 && { isRevoked: true }),
    })
  }

  welcome(uid: number, time: number): void {
    this.hasWelcomed = true
    this.#tell(lin, time, EnumBizType.FreshmanWelcome, this.#person(uid))
  }

  setNameRule(time: number): void {
    this.#tell(lin, time, EnumBizType.GroupNicknameRuleSetting, {
      notifyMsg: '为了开局时好认人，请把频道昵称改成“称呼（常玩的游戏）”，例如“小鹿（卡坦岛）”。',
      hintMsg: '频道主设置了新的昵称规则',
    })
  }

  /** Pins what was said last, in the days when rooms did not tell of it. */
  keep(): void {
    const last = this.#said.at(-1)
    if (last) this.pinned.push(last.message)
  }

  /** Pins what was said last, and tells of it. */
  pin(time: number): void {
    this.keep()
    // Read after keep and before the notice is added, so it is the sequence of the pinned message
    // and not that of the notice.
    const currentMsgSeq = this.length
    const operator = this.#person(lin)
    const data = { ...operator, currentMsgSeq, seqList: [currentMsgSeq] }
    this.#tell(lin, time, EnumBizType.TopMessage, data)
  }

  drawLottery(time: number): void {
    this.say(lin, time, '抽一套桌游收纳盒，今晚八点开奖！')
    // The length is read before the notice goes in, so msgSeq points at the announcement just
    // said. The draw time is in seconds and the audit time in milliseconds; starts fall on full
    // minutes, so the division leaves no fraction.
    this.#tell(lin, time, EnumBizType.LotteryMessage, {
      nickName: this.#person(lin).nickname,
      lotteryTime: time / 1000,
      auditTime: time,
      msgSeq: this.length,
    })
  }

  #tell(uid: number, time: number, bizType: EnumBizType, data: object): void {
    const custom = { elemType: ZVIMElemType.ZVIM_ELEM_TYPE_CUSTOM, msgType: '', desc: '' } as const
    // The payload is a JSON string inside the element, so readers have to parse it apart from the
    // message.
    const elements = [{ ...custom, data: JSON.stringify({ bizType, data }) }]
    this.#add(uid, time, '', { elements })
  }

  #add(uid: number, time: number, text: string, content: Omit<Message, 'uid' | 'time'>): void {
    const message = { uid, time, ...content }
    this.#said.push({ text, message })
    this.community.write(ROOM, message)
  }

  #person(uid: number) {
    const { hashUid = '', nickname = '' } = this.community.state.accounts[uid] ?? {}
    return { hashUid, nickname }
  }

  #recall(uid: number) {
    const { hashUid, nickname } = this.#person(uid)
    return { recallOperatorId: hashUid, recallOperatorName: nickname }
  }

  #quote(place: number) {
    // A place outside the talk gives an empty summary in the name of lin instead of failing.
    const { text = '', message: { uid } = { uid: lin } } = this.#said[place] ?? {}
    const seq = place + 1
    return {
      msgId: messageIdOf(ROOM, seq),
      summary: text,
      nickName: this.#person(uid).nickname,
      msgType: 1,
      seq,
    }
  }
}
