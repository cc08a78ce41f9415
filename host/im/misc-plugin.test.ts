/*
 * Checks that a mention needs both the prefix and a whole identity of the user: with identity
 * "12", neither "1" nor a bare "12" counts.
 */
import { expect, test } from 'vitest'
import { userIdentityIdList } from '../windows/identity-groups'
import { ZVIMMiscPluginImp } from './misc-plugin'

test.each([
  ['__kImSDK_MesssageAtCustom__I_12', true],
  ['__kImSDK_MesssageAtCustom__I_1', false],
  ['__kImSDK_MesssageAtALL__', false],
  ['12', false],
])('mentioning %s mentions the user: %s', (mentionId, isMentioned) => {
  userIdentityIdList.setIdentityList(1, ['12'])
  expect(new ZVIMMiscPluginImp().IsAtCustom('any group', mentionId)).toBe(isMentioned)
})
