import type { Page } from 'playwright-core'
import { expect } from 'vitest'

/** Agrees to what takes something away. The button for it has the colour of danger. */
export async function agreeToLoss(page: Page, name = '确认') {
  const button = page.getByRole('dialog').getByRole('button', { name, exact: true })
  const colors = await button.evaluate((element) => {
    const style = getComputedStyle(element)
    const danger = new Option()
    danger.style.color = style.getPropertyValue('--fill-danger')
    return [style.backgroundColor, danger.style.color]
  })
  expect(colors[0]).toBe(colors[1])
  await button.click()
}
