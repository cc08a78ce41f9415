import { createAction } from '@reduxjs/toolkit'

// Nothing reduces these: store listeners respond.

/** The window's content stands, and again once messaging has started. */
export const appReady = createAction('__common/appReady')

/**
 * Carries the notice by which the messaging service told of the new nickname.
 * @planned
 */
export const channelNicknameChanged = createAction<unknown>('channel/channelNicknameChanged')
