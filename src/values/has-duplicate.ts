/**
 * A number and its text count as equal.
 * @offered
 */
export function hasDuplicate(list: readonly (number | string)[]): boolean {
  return new Set(list.map(String)).size < list.length
}
