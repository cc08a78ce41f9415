let count = 0

/**
 * A text that doesn't come again while the page lives: the time and a count.
 *
 * @offered
 */
export function uniqueId(): string {
  count = (count + 1) % Number.MAX_SAFE_INTEGER
  return `${Date.now()}_${count}`
}
