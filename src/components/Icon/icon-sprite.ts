import { PICTURES } from './pictures'
import { SYMBOLS } from './symbols'

/** Puts all symbols into the page, once, for the Icon component to refer to. */
export function addIconSprite(): void {
  const symbols = [...drawAll(SYMBOLS, 24, 1.75), ...drawAll(PICTURES, 136, 2.5)]
  const icons = trustedTypes.createPolicy('icons', { createHTML: (drawings) => drawings })
  document.body.insertAdjacentHTML(
    'beforeend',
    icons.createHTML(
      `<svg width="0" height="0" style="position:absolute" aria-hidden="true">${symbols.join('')}</svg>`,
    ),
  )
}

function drawAll(drawings: Record<string, string>, grid: number, lineWidth: number): string[] {
  const box = `viewBox="0 0 ${grid} ${grid}"`
  const line = `stroke="currentColor" stroke-width="${lineWidth}"`
  const ends = 'fill="none" stroke-linecap="round" stroke-linejoin="round"'
  return Object.entries(drawings).map(
    ([id, drawing]) => `<symbol id="${id}" ${box} ${line} ${ends}>${drawing}</symbol>`,
  )
}
