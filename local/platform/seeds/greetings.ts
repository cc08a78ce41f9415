/*
 * Adds one voice room with a switched-on greeting of text and a picture to channel 6100001;
 * addSubChannels is called detached from its community, so it cannot rely on this.
 */
import { SubChannelType } from '#common/channel-kinds'
import { avatarOf } from '../pictures'
import type { Community } from './community'
import { lin } from './people'

const HOME = 6100001

/** A voice room whose greeting is being reviewed. */
export function greetings({ addSubChannels }: Community): void {
  const text = '欢迎来到迎新角！第一次来的朋友，先听一局再上桌也可以～'
  addSubChannels(HOME, '语音房', [
    {
      id: 7100026,
      name: '迎新角',
      type: SubChannelType.voice,
      greeting: { text, pictureIds: [avatarOf(lin)], isOn: true },
    },
  ])
}
