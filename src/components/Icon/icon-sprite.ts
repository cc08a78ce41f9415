import { SYMBOLS } from './symbols'

const LINE = 'fill="none" stroke="currentColor" stroke-linecap="round" stroke-linejoin="round"'

/** Puts all symbols into the page, once, for the Icon component to refer to. */
export function addIconSprite(): void {
  const symbols = Object.entries(SYMBOLS).map(
    ([id, drawing]) =>
      `<symbol id="${id}" viewBox="0 0 24 24" stroke-width="1.75" ${LINE}>${drawing}</symbol>`,
  )
  document.body.insertAdjacentHTML(
    'beforeend',
    `<svg width="0" height="0" style="position:absolute" aria-hidden="true">${symbols.join('')}</svg>`,
  )
}
