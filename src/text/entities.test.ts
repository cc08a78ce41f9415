import { expect, test } from 'vitest'
import { descaledChar, htmlSpecialChars, reverseEscapeChar } from './entities'

test('escaping hides all markup and can be turned back', () => {
  const text = `<b class="x">a & b's</b>\n&lt; &nbsp;`
  const escaped = htmlSpecialChars(text)
  expect(escaped).toBe(
    '&lt;b&nbsp;class=&quot;x&quot;&gt;a&nbsp;&amp;&nbsp;b&#39;s&lt;/b&gt;<br/>&amp;lt;&nbsp;&amp;nbsp;',
  )
  expect(reverseEscapeChar(escaped)).toBe(text)
  expect(htmlSpecialChars(undefined)).toBe('')
})

test.each([
  ['&amp;lt;', '&lt;', '&lt;'],
  ['&#39;&#039;', "''", "&#39;'"],
  ['&#128512;', '😀', '&#128512;'],
  ['&#1114112;&#55357;&#0;', '&#1114112;&#55357;&#0;', '&#1114112;&#55357;&#0;'],
  ['&copy;', '&copy;', '&copy;'],
  [undefined, undefined, undefined],
])('%s is read as %s, in server texts as %s', (text, reversed, descaled) => {
  expect(reverseEscapeChar(text)).toBe(reversed)
  expect(descaledChar(text)).toBe(descaled)
})
