import { expect, test, vi } from 'vitest'
import { SubChannelType } from '#common/channel-kinds'
import { TYPES } from '#common/im/types'
import type {} from '../../activities/dialog-events'
import { subChannelSlice } from '../../channels/rooms/sub-channels'
import { channelSlice } from '../../channels/visit/visited-channel'
import { myUserInfoSlice } from '../../signin/my-user-info'
import { createStore } from '../../start/create-store'
import { voiceChannelControlPanelSlice } from '../../voice/voice-connection'
import { voiceContentSlice } from '../../voice/voice-room'
import type {} from '../dialog-events'
import type { ActionTarget } from './action-target'
import { offeredActions } from './message-actions'
import { standingTo } from './standing'

vi.mock('../../analytics/stream-dots', () => ({ zvsub2() {} }))

test.each([
  ['a room for writing', SubChannelType.chat, 0, []],
  ['a voice room', SubChannelType.voice, 0, ['表态', '复制', '举报']],
  ['a voice room whose chat is closed', SubChannelType.voice, 1, []],
])(
  'in %s, a member who may not write has the right menu',
  (_name, secondChannelType, chatControlStatus, menu) => {
    const { store } = createStore()
    const room = { firstChannelId: 5, secondChannelId: 51 }
    const { activeControlPanel, connectSuccess } = voiceChannelControlPanelSlice.actions
    const actions = [
      subChannelSlice.actions.lv2channelReceived([{ secondChannelId: 51, secondChannelType }]),
      channelSlice.actions.hasEnterChannel(room),
      myUserInfoSlice.actions.updateUserSubChannelInfo({ inside: 1 }),
      activeControlPanel({ fid: 5, sid: 51 }),
      connectSuccess(),
      voiceContentSlice.actions.updateChallenInfo({ chatControlStatus }),
    ]
    for (const action of actions) store.dispatch(action)
    const message = { type: TYPES.MSG_TEXT, status: 'success', from: 'ye' }
    const target = { ...room, message } as ActionTarget
    const offered = offeredActions('menu', standingTo(target, store.getState()), target.message)
    expect(offered.map(({ label }) => label)).toEqual(menu)
  },
)
