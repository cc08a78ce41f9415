import { expect, test } from 'vitest'
import { mergeConfiguration } from '#common/config/merge'
import { activityPage, exchangePage } from './activity-pages'

const config = mergeConfiguration({ system: 'linux' })

test('a name stays one field of the address', () => {
  const nickName = '诗&userId=1 #?+'
  const page = activityPage(config, 'union-sale', { gangId: 0, token: '', nickName, userId: 7 })
  expect(page).toMatch(/^https:\/\/www\.zerva\.example\/topic\/h5\/union-sale\?gangId=0&nickName=/)
  const fields = new URL(page).searchParams
  expect([fields.get('nickName'), fields.getAll('userId')]).toEqual([nickName, ['7']])
  expect(activityPage({ ...config, ENV: 'test' }, 'a', { b: 1 })).toBe(
    'https://www.zerva.example/topic/template/h5/a?b=1',
  )
})

test.each([
  [
    'https://www.zerva.example/swap?a=1#/top',
    'https://www.zerva.example/swap?a=1&cid2=7&token=t#/top',
  ],
  ['www.zerva.example/swap', 'https://www.zerva.example/swap?cid2=7&token=t'],
  ['https://swap.example/', 'https://swap.example/?cid2=7'],
  ['http://www.zerva.example/', 'http://www.zerva.example/?cid2=7'],
  ['https://', undefined],
])('accounts are exchanged at %s', (address, page) => {
  expect(exchangePage(config, address, 7, { token: 't' })).toBe(page)
})
