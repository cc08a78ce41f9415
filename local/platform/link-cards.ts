import { CardBizType } from '#common/link-cards'
import { pictureAddress } from './features/pictures'
import { findLiveRoom, SITE_PAGES } from './features/site-pages'
import type { Addresses } from './hosts'
import { avatarOf, bannerOf } from './pictures'
import { rightsIn } from './rights'
import type { State } from './state'

const LINK = /https?:\/\/[-A-Za-z0-9+&@#/%?=~_|!:,.;]+[-A-Za-z0-9+&@#/%=~_|]/g

export const VIDEO_PAGE = '/video/videoshare/index'

interface Source {
  addresses: Addresses
  state: State
}

interface Card {
  bizType: number
  data: Record<string, unknown>
}

/** What stands behind the links in somebody's text that lead to the platform's own site. */
export function cardsOf(source: Source, uid: number, text: string) {
  return (text.match(LINK) ?? []).flatMap((url) => {
    const address = URL.parse(url)
    const isOwn = address?.origin === source.addresses.main
    const card = isOwn ? describeTarget(source, uid, address) : undefined
    return card ? [{ ...card, url }] : []
  })
}

function describeTarget(source: Source, uid: number, url: URL): Card | undefined {
  const { pathname, searchParams } = url
  if (pathname.endsWith('channel-share')) return describeInvitation(source, uid, searchParams)
  if (/^\/\d+$/.test(pathname)) return describeLiveRoom(source, Number(pathname.slice(1)))
  const hashId = searchParams.get('vid')
  if (pathname === VIDEO_PAGE && hashId) {
    const videoPic = pictureAddress(source.addresses, hashId.replace(/\.\w+$/, '.jpg'))
    return { bizType: CardBizType.videoCard, data: { hashId, videoPic, title: '分享的视频' } }
  }
  const title = SITE_PAGES[pathname]?.[0]
  return title ? { bizType: CardBizType.innerCard, data: { title, name: 'Zerva' } } : undefined
}

/** Of a room only to those who may view it. */
function describeInvitation(
  { addresses, state }: Source,
  uid: number,
  target: URLSearchParams,
): Card | undefined {
  const channel = state.firstChannels[Number(target.get('fid'))]
  if (!channel) return undefined
  const shown = {
    firstChannelId: channel.id,
    name: channel.name,
    headUrl: pictureAddress(addresses, channel.avatar),
    totalFansNum: Object.keys(state.members[channel.id] ?? {}).length,
  }
  if (!target.has('sid')) return { bizType: CardBizType.firstChannelCard, data: shown }
  const room = state.subChannels[Number(target.get('sid'))]
  if (!room || !rightsIn(state, uid, room).mayView) return undefined
  const { id: secondChannelId, name: secondChannelName, type: secondChannelType } = room
  const data = { ...shown, secondChannelId, secondChannelName, secondChannelType }
  return { bizType: CardBizType.secondChannelCard, data }
}

function describeLiveRoom({ addresses, state }: Source, rid: number): Card | undefined {
  const room = findLiveRoom(state, rid)
  if (!room) return undefined
  const data = {
    rid,
    showStatus: room.isLive ? 1 : 2,
    roomSrc: pictureAddress(addresses, bannerOf(rid)),
    bigAvatar: pictureAddress(addresses, avatarOf(rid)),
    nickName: room.streamer,
    roomName: room.name,
  }
  return { bizType: CardBizType.roomCard, data }
}
