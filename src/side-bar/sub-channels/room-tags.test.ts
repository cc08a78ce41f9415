import { expect, test } from 'vitest'
import { type Mention, mentionedGroup, toTags } from './room-tags'

const tagsOf = (fields: object, mention?: Mention, rest = {}) =>
  toTags({
    room: { secondChannelType: 1, inside: 1, ...fields },
    mention,
    groupName: mentionedGroup(mention) === '7' ? '老玩家' : undefined,
    areGroupsLoading: false,
    wasLotteryShown: false,
    ...rest,
  }).join('')

const toMe = { atTypeArray: [1] }
const toGroup = { atType: 4, atCustomList: ['__kImSDK_MesssageAtCustom__I_7'] }
const toUnknownGroup = { atType: 4, atCustomList: ['__kImSDK_MesssageAtCustom__I_8'] }

test.each([
  [
    'three of four',
    { todoFlag: 1, hasSignGift: 2, lotteryStatus: 1 },
    toMe,
    {},
    '[有待办][@我签到领礼包][有人@我]',
  ],
  ['a mention of everybody', {}, { atType: 2 }, {}, '[@所有人]'],
  ['that of an identity group', {}, toGroup, {}, '[@老玩家]'],
  ['one of a group that nobody knows', {}, toUnknownGroup, {}, '[有人@我]'],
  ['nothing of it while groups load', {}, toUnknownGroup, { areGroupsLoading: true }, ''],
  ['no mention behind a password', { needPassword: 1 }, toMe, {}, ''],
  ['no mention in a voice room', { secondChannelType: 3 }, toMe, {}, ''],
  ['a lottery once', { lotteryStatus: 1 }, undefined, { wasLotteryShown: true }, ''],
  ['a running lottery', { lotteryStatus: 1 }, undefined, {}, '[正在抽奖]'],
])('a room shows %s', (_case, fields, mention, rest, tags) => {
  expect(tagsOf(fields, mention, rest)).toBe(tags)
})
