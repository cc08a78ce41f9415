/** Divides by `ratio` and cuts what lies beyond the decimals. */
export function formatReductionValue(
  value: number,
  { decimal = 1, ratio = 100, rounding = false } = {},
): number {
  const scale = 10 ** decimal
  const shifted = (value * scale) / ratio
  return (rounding ? Math.round(shifted) : Math.floor(shifted)) / scale
}
