/*
 * Pins how readFields nests the names found in queries and forms, and that none of them changes
 * what other objects inherit.
 */
import { expect, test } from 'vitest'
import { readFields } from './fields'

test.each([
  ['a=1&a=2&b=', { a: ['1', '2'], b: '' }],
  ['a[]=1', { a: ['1'] }],
  ['a[0][name]=x&a[1][name]=y', { a: [{ name: 'x' }, { name: 'y' }] }],
  ['a[b][c]=1&a[b][d]=2', { a: { b: { c: '1', d: '2' } } }],
])('%s', (query, fields) => {
  // The trip through JSON turns records without a prototype into ordinary objects before the
  // comparison.
  expect(JSON.parse(JSON.stringify(readFields(new URLSearchParams(query))))).toEqual(fields)
})

test('no field reaches the prototype of other records', () => {
  readFields(new URLSearchParams('__proto__[admin]=1&constructor[prototype][admin]=1'))
  expect(({} as { admin?: string }).admin).toBeUndefined()
})
