import { expect, test } from 'vitest'
import { cardEntriesOf } from './card-entries'
import { transPrice } from './price'

const link = 'https://www.zerva.example/1'

test('cards of the server come before older ones, which take the link of their message', () => {
  const customCard = { extraLink: { title: 'a', logo: 'l', icon: 'i' }, room: { rid: 1 } }
  const room = { bizType: 10001, url: link, data: { rid: '1', url: link } }
  const page = {
    bizType: 10008,
    url: link,
    data: { title: 'a', logo: 'l', icon: 'l', picUrl: 'i', url: link },
  }
  expect(cardEntriesOf({ customCard, card: { data: [] } }, link)).toEqual([room, page])
  expect(cardEntriesOf({ customCard })).toEqual([])
  const entry = { bizType: 10004, data: { name: 'b' } }
  expect(cardEntriesOf({ customCard, card: { data: [entry] } }, link)).toEqual([entry])
  // Each may ask the server something.
  expect(cardEntriesOf({ card: { data: Array(3500).fill(entry) } })).toHaveLength(20)
  for (const data of [
    null,
    [null],
    [{ bizType: 10001 }],
    [{ bizType: 'constructor', data: [] }],
    'x',
  ]) {
    expect(cardEntriesOf({ card: { data } as never }, link)).toEqual([])
  }
})

test('a card leads where its link does, however long that is', () => {
  const url = `${link}?${'a'.repeat(3000)}`
  const card = { data: [{ bizType: 10008, url, data: { title: '长'.repeat(3000), url } }] }
  const [{ data } = {}] = cardEntriesOf({ card }, url)
  expect(data?.url).toBe(url)
  expect(data?.title).toHaveLength(2000)
})

test.each([
  [0, '¥0'],
  [150, '¥2'],
  ['12345', '¥123'],
  [-5, '暂无报价'],
  [undefined, '暂无报价'],
])('%j fen are %s', (fen, text) => expect(transPrice(fen)).toBe(text))
