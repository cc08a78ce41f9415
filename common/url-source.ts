/**
 * How a user reached a channel. The code travels in channel routes and in links of the application's
 * own scheme.
 */
export const URL_SOURCE = {
  未知: 0,
  PC客户端左侧导航: 1,
  PC客户端顶部标题栏: 2,
  任务栏最小化图标: 3,
  右下角系统托盘图标: 4,
  右下角未读消息浮层: 5,
  频道系统消息通知: 6,
  站外分享链接唤起: 7,
  左侧频道列表: 8,
  聊天子频道链接解析卡片: 9,
  话题跳转: 10,
  发现页频道卡片: 11,
  用户卡片: 12,
} as const

export type UrlSource = (typeof URL_SOURCE)[keyof typeof URL_SOURCE]
