import { isVoiceType } from '#common/channel-kinds'
import { getSetting } from '../services/settings'
import { userHttp } from '../webapi/http'

interface Place {
  fid?: number
  /** Without it the link leads to the channel. */
  sid?: number
  channelType?: number
}

/** Voice rooms have a page of their own on the main site, which takes the same query. */
export function toShareLink(h5Url: string, channelType?: number): string {
  if (!isVoiceType(channelType)) return h5Url
  const query = h5Url.includes('?') ? h5Url.slice(h5Url.indexOf('?')) : ''
  return `${getSetting('MAIN_URL')}/pages/voice-channel-share${query}`
}

/** Fails with the words for its user. */
export async function loadShareLink({ fid, sid, channelType }: Place): Promise<string> {
  const reply = await userHttp
    .post<{ h5Url?: string }>('/japi/channel/pc/share/baseInfo', {
      firstChannelId: fid,
      ...(sid && { secondChannelId: sid }),
    })
    .catch(() => undefined)
  const h5Url = reply?.error === 0 ? reply.data?.h5Url : undefined
  if (!h5Url) throw new Error(reply?.msg || '拉取分享参数失败')
  return toShareLink(h5Url, channelType)
}
