import { expect, test } from 'vitest'
import { isInside, placePopup } from './popup-place'

const area = { x: 0, y: 0, width: 1920, height: 1080 }
const size = { width: 280, height: 160 }
const at = (x: number, y: number) => ({ x, y, width: 24, height: 24 })

test.each([
  ['above the icon', at(1000, 1056), { x: 860, y: 891 }],
  ['left of the right edge', at(1896, 1056), { x: 1640, y: 891 }],
  ['below an icon at the top', at(1000, 0), { x: 860, y: 29 }],
])('the list lies %s, and the way there counts as inside', (_place, icon, place) => {
  expect(placePopup(size, icon, area)).toEqual(place)
  const popup = { ...place, ...size }
  const gap = icon.y > popup.y ? icon.y - 2 : icon.y + icon.height + 2
  expect(isInside({ x: icon.x + 12, y: icon.y + 12 }, icon, popup)).toBe(true)
  expect(isInside({ x: icon.x + 12, y: gap }, icon, popup)).toBe(true)
  expect(isInside({ x: place.x + 9, y: place.y + 9 }, icon, popup)).toBe(true)
  expect(isInside({ x: icon.x - 9, y: icon.y + 12 }, icon, popup)).toBe(false)
  expect(isInside({ x: place.x - 9, y: place.y + 9 }, icon, popup)).toBe(false)
})
