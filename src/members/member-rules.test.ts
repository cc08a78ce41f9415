import dayjs from 'dayjs'
import { expect, test, vi } from 'vitest'
import { formatApplyTime } from './applications/join-applications'
import { whatFollows } from './member-list-services'
import { foldSubChannelAdmins } from './user-right-menu-service'

vi.mock('../webapi/http', () => ({}))

const section = (identityGroupId: string, held: number, total = held) => ({
  identityGroupId,
  total,
  memberVoList: Array.from({ length: held }, (_, index) => ({ hashUid: `${index}` })),
})

test.each([
  ['fewer than 100 are all', [section('a', 99, 300)], undefined],
  [
    'a page that is partly listed comes once more',
    [section('a', 55), section('b', 45, 300)],
    { groupId: 'b', current: 3 },
  ],
  [
    'a whole group leads to the next one',
    [section('a', 100), section('b', 0, 7)],
    { groupId: 'b', current: 1 },
  ],
  ['nothing follows the last group', [section('a', 100)], undefined],
])('%s', (_name, sections, expected) => {
  expect(whatFollows(sections)).toEqual(expected)
})

test('the administrators of all rooms are one entry where their first group stands', () => {
  const group = (identityGroupId: number, identityGroupType: number) => ({
    identityGroupId,
    identityGroupType,
  })
  const [owner, one, custom, two, three] = [
    group(1, 1),
    group(2, 3),
    group(3, 6),
    group(4, 3),
    group(5, 3),
  ]
  expect(foldSubChannelAdmins([owner, one, custom, two, three].filter(Boolean))).toEqual({
    identitiesList: [owner, one, custom],
    subChannelAdminList: [one, two, three],
  })
})

test.each([
  ['2024-05-06 08:05', '今日 08:05'],
  ['2024-05-01 08:05', '05月01日 08:05'],
  ['2024-04-30 08:05', '2024年04月30日 08:05'],
  ['2023-05-06 08:05', '2023年05月06日 08:05'],
])('an application of %s reads %s', (time, text) => {
  expect(formatApplyTime(dayjs(time).unix(), dayjs('2024-05-06 12:00'))).toBe(text)
})
