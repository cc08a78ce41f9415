import { expect, test } from 'vitest'
import { encodeBody, encodeFields, shallowRemoveNil } from './bodies'

test('a form loses what has no value', () => {
  const file = new File(['1'], 'a.txt')
  const form = { a: null, b: '', c: 0, d: [0, 1, null], e: { f: undefined, g: false }, file }
  expect(shallowRemoveNil(form)).toEqual({ b: '', c: 0, d: [1], e: { g: false }, file })
  const multipart = new FormData()
  expect(shallowRemoveNil(multipart)).toBe(multipart)
})

test('nested values are written as servers read them', () => {
  const fields = { name: '鹿 1', ids: [3, 1], filter: { on: true }, rows: [{ id: 1 }, { id: 2 }] }
  expect(decodeURIComponent(`${encodeFields({ ...fields, none: null })}`)).toBe(
    'name=鹿+1&ids[]=3&ids[]=1&filter[on]=true&rows[0][id]=1&rows[1][id]=2',
  )
  const file = new File(['1'], 'a.txt')
  const form = encodeBody({ ...fields, none: null, file }, 'form-multipart') as FormData
  expect([...form]).toEqual([
    ['name', '鹿 1'],
    ['ids', '[3,1]'],
    ['filter', '{"on":true}'],
    ['rows', '[{"id":1},{"id":2}]'],
    ['file', file],
  ])
})
