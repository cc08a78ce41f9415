import type { Point, Rectangle, Size } from 'electron'

const GAP = 5

const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(value, most))

/**
 * Centred above the icon, below one at the screen's upper edge, and beside none of its edges cut off.
 */
export function placePopup({ width, height }: Size, icon: Rectangle, area: Rectangle): Point {
  const above = icon.y - height - GAP
  const below = icon.y + icon.height + GAP
  return {
    x: clamp(Math.round(icon.x - width / 2), area.x, area.x + area.width - width),
    y: clamp(above < area.y ? below : above, area.y, area.y + area.height - height),
  }
}

const contains = ({ x, y, width, height }: Rectangle, point: Point) =>
  point.x > x && point.x < x + width && point.y > y && point.y < y + height

/** Whether the pointer is on the icon, on the pop-up, or on its way from one to the other. */
export function isInside(pointer: Point, icon: Rectangle, popup: Rectangle): boolean {
  return contains(icon, pointer) || contains(reachTo(popup, icon), pointer)
}

/** The pop-up, as far as the near edge of the icon. */
function reachTo(popup: Rectangle, icon: Rectangle): Rectangle {
  const nearX = clamp(popup.x, icon.x, icon.x + icon.width)
  const nearY = clamp(popup.y, icon.y, icon.y + icon.height)
  const farX = clamp(popup.x + popup.width, icon.x, icon.x + icon.width)
  const farY = clamp(popup.y + popup.height, icon.y, icon.y + icon.height)
  const x = Math.min(popup.x, farX)
  const y = Math.min(popup.y, farY)
  return {
    x,
    y,
    width: Math.max(popup.x + popup.width, nearX) - x,
    height: Math.max(popup.y + popup.height, nearY) - y,
  }
}
