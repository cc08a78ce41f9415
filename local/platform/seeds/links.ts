/*
 * Writes thirteen messages into one room, each with the data of a card beside its text. All go
 * through say, which sets sender, time and the common custom data; share wraps it for cards that
 * are listed under a bizType. The sample objects at the top are spread into several cards, so a
 * change to one of them can show in more than one message.
 */
import { SubChannelType } from '#common/channel-kinds'
import { ZVIMElemType } from '#common/engines/im-records'
import { type Community, HOUR, MINUTE } from './community'
import { pictureUrl } from './media'
import { lin, xia } from './people'

const ROOM = 7200002
const SITE = 'http://main.platform.invalid'
/**
 * Most shares fall back on this one address, so there the bizType and the data tell the cards
 * apart, not the link.
 */
const WALK = `${SITE}/topic/newcomers`

const video = {
  hashId: 'sailing.mp4',
  videoPic: pictureUrl('sailing.jpg'),
  verPic: pictureUrl('tower.jpg'),
  videoDuration: 4,
}
const invitation = {
  firstChannelId: 6100001,
  name: '周末桌游小屋',
  headUrl: pictureUrl('dusk.jpg'),
  totalFansNum: 33,
}
const account = {
  orderType: 1,
  openMode: 1,
  webUrl: WALK,
  title: '全地图拍照点已解锁的旅行账号',
  goodsImgs: [{ thumbImg: pictureUrl('lake.jpg') }],
  gameServerName: '城市漫游 一区',
  gameKeyword1: '满级相机',
  gameKeyword2: '限定滤镜',
  goodsPrice: 150,
}

/** Texts whose links have cards, one of each kind. */
export function links(community: Community): void {
  // Counts the messages and serves as their clock: the first is a minute after six hours ago and
  // comes from xia, the second a minute later from lin. Calls to say must therefore stay in
  // reading order.
  let minutes = 0
  const say = (text: string, customData: object) => {
    minutes += 1
    community.write(ROOM, {
      uid: minutes % 2 ? xia : lin,
      time: community.now - 6 * HOUR + minutes * MINUTE,
      elements: [{ elemType: ZVIMElemType.ZVIM_ELEM_TYPE_TEXT, text }],
      cloudCustomData: JSON.stringify({ msgMergeType: [1], ...customData }),
    })
  }
  // The address stands both in the text and in the card's data, and the two have to be equal for a
  // card to be matched to its link.
  const share = (text: string, bizType: number, data: object, url = WALK) =>
    say(`${text} ${url}`, { card: { data: [{ bizType, url, data }] } })

  say(`今晚边走边播，从江边开始 ${SITE}/880005`, {
    customCard: {
      room: {
        rid: 880005,
        roomSrc: pictureUrl('dusk.jpg'),
        bigAvatar: pictureUrl('lake.jpg'),
        nickName: '星河',
        roomName: '江边夜走 &amp; 闲聊',
      },
    },
  })
  const page = `${SITE}/video/videoshare/index?vid=sailing.mp4`
  share('上周的码头', 10002, { ...video, title: '码头的帆船，风很大' }, page)
  share('竖着拍的', 10002, { ...video, isVertical: 1, title: '钟楼下面' }, page)
  say(`路线写好了 ${WALK}`, {
    customCard: {
      post: { title: '从旧城墙走到湖边：三小时路线', thumbUrl: pictureUrl('lake.jpg') },
    },
  })
  const vod = { vodHashId: 'sailing.mp4', vodCover: pictureUrl('sailing.jpg'), videoDuration: 4 }
  share('这篇有视频', 10003, { ...vod, postType: 3, title: '风从哪边来' })
  const topic = {
    avatar: pictureUrl('tower.jpg'),
    name: '城市的台阶',
    intro: '数一数你家门口有几级',
  }
  share('来写两句', 10004, topic)
  share('喜欢桌游的来这边', 10005, invitation)
  const { chat } = SubChannelType
  // Names the room that game-nights.ts fills, so id and name should change together with it.
  const room = { secondChannelId: 7100003, secondChannelName: '约局', secondChannelType: chat }
  share('周六缺人', 10006, { ...invitation, ...room })
  const game = { gameName: '城市漫游', tags: '散步,拍照', memo: '不用出门也能走一走' }
  share('下雨天玩这个', 10007, { ...game, gameIcon: pictureUrl('leaf.png') })
  say('天气看这里 https://weather.example/today', {
    customCard: {
      extraLink: { title: '周末多云，适合走路', name: '天气', icon: pictureUrl('dusk.jpg') },
    },
  })
  share('第一次来先看', 10009, { title: '新人手册', name: 'Zerva' })
  say('有人想接手吗', { gameExchangeCard: account })
  const valueList = ['估价师小周', '老陈', '阿木'].map((nickName) => ({ nickName }))
  const owner = { ownerNickName: '走路的人', ownerDesc: '玩了三年', valueList }
  // orderType comes after the spread of account, otherwise its 1 would win over the 3 given here.
  say('估好价了', { gameExchangeCard: { ...account, ...owner, orderType: 3, rating: 15 } })
}
