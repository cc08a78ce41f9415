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

function contrast(one: number, other: number): number {
  const [dark = 0, light = 0] = [one, other].sort((a, b) => a - b)
  return (light + 0.05) / (dark + 0.05)
}

test('every text colour can be read on every background it is meant for', () => {
  const onFill = named('text-on-fill')
  const pairs = [
    ...named('text-').map((text) => ({ text, grounds: named('background-') })),
    ...onFill.map((text) => ({ text, grounds: named('fill-') })),
  ]
  const faint = pairs.flatMap(({ text, grounds }) =>
    grounds
      .filter((ground) => contrast(text.luminance, ground.luminance) < 4.5)
      .map((ground) => `${text.name} on ${ground.name}`),
  )
  expect(pairs.length).toBeGreaterThan(5)
  expect(faint).toEqual([])
})

test('tags of identity groups can be read, whatever colour somebody has given them', () => {
  const rules = readFileSync(
    new URL('../channels/identity-groups/RoleTag.module.css', import.meta.url),
    'utf8',
  )
  const shareOf = (property: string) =>
    Number(new RegExp(`  ${property}: color-mix.*--role\\) (\\d+)%`).exec(rules)?.[1]) / 100
  const mix = (role: string, under: string, share: number) =>
    [0, 2, 4]
      .map((start) => {
        const [own = 0, other = 0] = [role, under].map((hex) =>
          Number.parseInt(hex.slice(start, start + 2), 16),
        )
        return Math.round(own * share + other * (1 - share))
          .toString(16)
          .padStart(2, '0')
      })
      .join('')
  const grounds = [...tokens.matchAll(/--background-(?:content|list): #(\w{6});/g)]
  const roles = ['000000', '0000ff', '800080', 'd9674a', '9b6ad9', '4a8fd9', 'ffff00', 'ffffff']
  const contrasts = roles.flatMap((role) =>
    grounds.map(([, ground = '']) =>
      contrast(
        luminance(mix(role, 'ffffff', shareOf('color'))),
        luminance(mix(role, ground, shareOf('background'))),
      ),
    ),
  )
  expect(contrasts).toHaveLength(16)
  expect(Math.min(...contrasts)).toBeGreaterThan(4.5)
})
