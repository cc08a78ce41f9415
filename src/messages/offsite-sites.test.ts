import { expect, test } from 'vitest'
import { isOffsiteLink, OffsiteLinkWhiteList } from './offsite-sites'

test('only links to exactly a listed host count', () => {
  const { domain = '' } = OffsiteLinkWhiteList[0] ?? {}
  expect(isOffsiteLink(`https://${domain}/a?b`)).toBe(true)
  expect(isOffsiteLink(`${domain}/a`)).toBe(true)
  for (const other of [`https://more.${domain}`, `https://${domain}:8080/`, 'https://', '']) {
    expect(isOffsiteLink(other)).toBe(false)
  }
})
