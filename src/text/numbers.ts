/** Divides by `ratio` and cuts what lies beyond the decimals. */
export function formatReductionValue(
  value: number,
  { decimal = 1, ratio = 100, rounding = false } = {},
): number {
  const scale = 10 ** decimal
  // 4.35 * 100 is 434.99999999999994: what lies beyond 15 digits is no part of the number.
  const shifted = Number(((value * scale) / ratio).toPrecision(15))
  return (rounding ? Math.round(shifted) : Math.floor(shifted)) / scale
}
