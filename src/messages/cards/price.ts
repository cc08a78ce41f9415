/** A price in fen, in whole yuan. */
export function transPrice(fen: unknown): string {
  const price = Number.parseInt(String(fen), 10)
  return price >= 0 ? `¥${Math.round(price / 100)}` : '暂无报价'
}
