/*
 * Fills the platform with channels to discover and topics to browse. Each row becomes an owner, a
 * channel in his name with two rooms in its hall and one for voice, and a membership of his in
 * channel 6100001. Ids come from the row's index, so a row put in the middle shifts the ids of
 * those after it. The seeds in management.ts and members.ts look up 星河电台 and 推理剧本社 by name and
 * throw when they find none, so those two names must stay and this seed has to run before them.
 */
import { ChannelType, SubChannelType } from '#common/channel-kinds'
import type { Community } from './community'

const { game, hobby, diamond } = ChannelType

const rows: [
  name: string,
  type: number,
  owner: string,
  message: string,
  tags: string,
  audience: number,
][] = [
  ['深夜食堂', hobby, '阿灶', '一人一道拿手菜，今晚轮到谁？', '美食 夜聊 下厨', 128_000],
  ['晨跑打卡', hobby, '六点半', '六点半集合，起不来的请群里喊一声', '运动 早起', 46_200],
  ['像素农场', game, '稻草人', '交换种子，互相浇水，不偷菜', '种田 休闲', 88_400],
  ['塔防研究所', game, '箭塔三级', '每周一张自制地图，欢迎来破关', '策略 自制地图', 23_100],
  ['星河电台', diamond, '星河', '每晚九点，读一封听众来信', '电台 陪伴 音乐', 310_000],
  ['吉他角落', hobby, '变调夹', '从和弦换不过来，到能弹完一整首', '音乐 新手友好', 35_700],
  ['猫猫观察站', hobby, '三花', '今天它又把杯子推下去了吗', '宠物 晒图', 152_000],
  ['卡牌练习室', game, '过牌手', '带着你的牌组来，输了也有人帮你改', '卡牌 对战', 61_900],
  ['观星小组', hobby, '北纬三十', '本月流星雨看哪里，几点看', '天文 户外', 9_400],
  ['旧书漂流', hobby, '书脊', '看完的书寄给下一位，附一张便签', '阅读 交换', 12_800],
  ['竞速车队', game, '弯道王', '周三练车，周六比赛，菜也能上车', '竞速 组队', 54_300],
  ['咖啡手冲课', hobby, '中度烘焙', '水温多少度，今天我们吵出结果', '咖啡 手冲', 18_600],
  ['推理剧本社', game, '第七位客人', '六人成局，不剧透是唯一的规矩', '推理 语音局', 73_500],
  ['阳台种菜', hobby, '小番茄', '两平米也能有一个夏天', '园艺 生活', 27_900],
  ['钓友营地', hobby, '空军司令', '空军不丢人，空军还不说才丢人', '钓鱼 户外', 96_000],
  ['胶片冲洗间', hobby, '显影液', '扫描、冲洗、过期卷，一起踩坑', '摄影 胶片', 8_200],
  ['王国守卫战', game, '城门官', '公会战报名处，缺治疗，缺指挥', '公会 团战', 120_500],
  ['模型涂装台', hobby, '水口钳', '喷漆前先问一句，省一瓶洗笔液', '模型 手工', 14_300],
  ['电影长谈', hobby, '片尾字幕', '每周一部，周日晚上聊到散场', '电影 讨论', 41_000],
  ['城市骑行', hobby, '小坡度', '周末四十公里，路线提前两天发', '骑行 户外', 32_400],
  ['独立游戏放映室', game, '第一关', '一晚一个小游戏，开发者常来坐坐', '独立游戏 试玩', 16_900],
  ['编程互助', hobby, '分号', '贴报错，别贴截图', '编程 学习', 67_800],
  ['日语早读', hobby, '五十音', '每天二十分钟，读完就去上班', '语言 打卡', 29_500],
  ['木工车间', hobby, '榫头', '第一把小板凳，大家都是歪的', '手工 木工', 7_600],
  ['棋类茶馆', game, '闲敲棋子', '象棋围棋都有座，观棋可以语', '棋类 慢节奏', 22_700],
  ['手账与贴纸', hobby, '胶带卷', '本周主题：下雨天', '手账 文具', 38_100],
]

/** Channels of people who all play board games too, and topics. */
export function discoverable(community: Community): void {
  rows.forEach(([name, type, nickname, message, tags, audience], index) => {
    const id = 6_200_001 + index
    const uid = 30_020_001 + index
    // Ten ids are set aside for each channel and three are used: the second row gets 7500011 to
    // 7500013. An eleventh room would take the first id of the next channel.
    const subChannelId = 7_500_001 + index * 10
    // Tags are parted by exactly one space; two in a row would give an empty tag.
    const introduction = { message, tags: tags.split(' '), categoryId: type * 100 + 1, audience }
    community.addPerson(uid, nickname)
    community.addChannel(
      { id, name, type, ownerUid: uid, introduction },
      {
        大厅: [
          { id: subChannelId, name: '随便聊聊' },
          { id: subChannelId + 1, name: '精选帖子', type: SubChannelType.post },
        ],
        语音房: [{ id: subChannelId + 2, name: '坐下说', type: SubChannelType.voice }],
      },
    )
    community.join(6100001, uid)
  })
  community.state.topics.push(...topics)
}

const subjects = '周末 早餐 桌面 阳台 书架 通勤 深夜 雨天 年假'.split(' ')
const questions = ['去哪儿', '吃什么', '求推荐', '晒一晒', '新手求带']
/**
 * Pairs each question with all nine subjects, so the 45 ids run from 801 to 845 without a gap. Row
 * 2 with index 3 gives 801 + 18 + 3 = 822, named 阳台求推荐.
 */
const topics = questions.flatMap((question, row) =>
  subjects.map((subject, index) => ({
    id: 801 + row * subjects.length + index,
    name: `${subject}${question}`,
  })),
)
