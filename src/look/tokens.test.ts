import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

const tokens = readFileSync(new URL('tokens.css', import.meta.url), 'utf8')
const colours = [...tokens.matchAll(/--([\w-]+): #(\w{6});/g)].map(([, name = '', hex = '']) => ({
  name,
  luminance: luminance(hex),
}))
const named = (beginning: string) => colours.filter(({ name }) => name.startsWith(beginning))

function luminance(hex: string): number {
  const [red = 0, green = 0, blue = 0] = [0, 2, 4].map((start) => {
    const part = Number.parseInt(hex.slice(start, start + 2), 16) / 255
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

test('every text colour can be read on every background it is meant for', () => {
  const onFill = named('text-on-fill')
  const pairs = [
    ...named('text-').map((text) => ({ text, grounds: named('background-') })),
    ...onFill.map((text) => ({ text, grounds: named('fill-') })),
  ]
  const faint = pairs.flatMap(({ text, grounds }) =>
    grounds
      .filter((ground) => {
        const [dark = 0, light = 0] = [text.luminance, ground.luminance].sort((a, b) => a - b)
        return (light + 0.05) / (dark + 0.05) < 4.5
      })
      .map((ground) => `${text.name} on ${ground.name}`),
  )
  expect(pairs.length).toBeGreaterThan(5)
  expect(faint).toEqual([])
})
