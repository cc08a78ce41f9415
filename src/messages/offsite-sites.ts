import { getSetting } from '../services/settings'

export interface OffsiteLink {
  domain: string
  icon: string
  name: string
}

const SITES = [
  ['www.bilibili.com', 'bilibili', '哔哩哔哩'],
  ['www.taptap.cn', 'taptap', 'TapTap'],
  ['tieba.baidu.com', 'tieba', '百度贴吧'],
  ['m.weibo.cn', 'weibo', '微博'],
  ['weibo.com', 'weibo', '微博'],
  ['www.douyin.com', 'douyin', '抖音'],
  ['v.douyin.com', 'douyin', '抖音'],
  ['mp.weixin.qq.com', 'weixin', '微信'],
  ['b23.tv', 'bilibili', '哔哩哔哩'],
] as const

/** Sites whose links are shown as cards as long as the server names no others. */
export const OffsiteLinkWhiteList: readonly OffsiteLink[] = SITES.map(([domain, icon, name]) => ({
  domain,
  icon: `${getSetting('PUBLIC_PATH')}link-icons/${icon}.png`,
  name,
}))
