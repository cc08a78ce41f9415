import { createAction } from '@reduxjs/toolkit'

// Nothing reduces these: store listeners respond.

/** The window's content stands, and again once messaging has started. */
export const appReady = createAction('__common/appReady')

/** Somebody calls himself otherwise in a first-level channel. */
export const channelNicknameChanged = createAction<{
  uid?: number | string
  firstChannelId?: number
  channelNickname?: string
}>('channel/channelNicknameChanged')
