/*
 * Checks the text of log lines: their layout, the masking of secrets in whatever form they arrive,
 * and that odd values can't make logging throw. Nearly all of it goes through toText, which turns
 * each value into text and then masks the joined line.
 */
import { describe, expect, test } from 'vitest'
import { formatLine, toText } from './line'
import { keepSecret } from './secrets'

test('a line names time, level and scope', () => {
  // Months count from zero, so 4 is May. The bigint turns into a string because JSON can't hold
  // one.
  const time = new Date(2024, 4, 1, 9, 8, 7)
  expect(formatLine(time, 'info', 'autoUpdate', ['当前版本:', '1.6.4', { found: 1n }])).toBe(
    '[2024-05-01 09:08:07] [info] (autoUpdate) 当前版本: 1.6.4 {"found":"1"}',
  )
})

describe('secrets', () => {
  const record = { jwt_token: 's3cret', Password: 's3cret', short_token: { a: { b: 's3cret' } } }
  // The quote inside the token is escaped by JSON, and again at each nesting. Masking that stopped
  // at it would leave "cret" behind.
  const json = JSON.stringify({ uid: 7, token: 's3"cret', last: 'kept' })

  test.each([
    ['a record', [record, 'kept']],
    ['a list of records', [[record, 'kept']]],
    ['a map', [new Map([['sig', 's3cret']]), 'kept']],
    ['JSON text', [json]],
    ['JSON text in a record', [{ json }]],
    ['JSON text in JSON text in a record', [{ json: JSON.stringify({ json }) }]],
    ['an address', ['https://a.example/?x=kept&access_token=s3cret#end']],
    ['a header', ['Authorization: Bearer s3cret\nkept']],
    ['an error', [new Error('GET /?auth=s3cret', { cause: new Error('sig=s3cret, kept') })]],
    [
      'fields of an error',
      [Object.assign(new Error('kept'), { config: { headers: { Cookie: 's3cret' } } })],
    ],
  ])('of %s are masked, the rest is kept', (_, values) => {
    const text = toText(values)
    // Either half of the secret counts as a leak.
    expect(text).not.toMatch(/s3|cret/)
    expect(text).toContain('kept')
  })

  test('that are known are masked wherever they stand', () => {
    // This secret is masked by its value, with no telling name beside it. The underscores around
    // it show that it needn't stand as a word of its own.
    keepSecret('known s3cret')
    expect(toText(['failed for 7_known s3cret_1'])).toBe('failed for 7_***_1')
  })

  test('are looked for in no more than a moment, whatever the text', () => {
    // Each round adds 2 × depth + 8 characters, so 443 rounds pass the 200,000. The names are
    // followed by ever longer runs of backslashes, where a pattern that starts over at each one
    // would take far too long.
    let text = ''
    for (let depth = 1; text.length < 200_000; depth++) {
      const quote = `${'\\'.repeat(depth)}"`
      text += `token${quote}:${quote}`
    }
    const start = performance.now()
    toText([`${text}夜`])
    expect(performance.now() - start).toBeLessThan(500)
  })

  test('words that only resemble their names stay, and so do missing values', () => {
    // "design" contains "sig" and "author" starts with "auth", yet neither is a secret. A true
    // under hasPassword tells only that there is one.
    const record = { design: 'flat', token: '', hasPassword: true, sig: null }
    const text = `auth:generateAuth author=me ${JSON.stringify(record)}`
    expect(toText([text, record])).toBe(`${text} ${JSON.stringify(record)}`)
  })
})

test('no value makes logging fail', () => {
  const circular: Record<string, unknown> = { bytes: new Uint8Array(3), at: new Date(0) }
  circular.self = circular
  const hostile = {
    get field() {
      throw new Error('not now')
    },
  }
  // Each value is turned into text on its own, so the unreadable one costs only its own place in
  // the line.
  expect(toText([circular, hostile, undefined, Symbol('s')])).toBe(
    '{"bytes":"[3 bytes]","at":"1970-01-01T00:00:00.000Z","self":"[circular]"} [unreadable] undefined Symbol(s)',
  )
})
