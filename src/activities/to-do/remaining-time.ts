const DAY = 86_400
const HOUR = 3600
const MINUTE = 60

/** Seconds in words, from the largest unit that they fill. */
export function remainingTime(seconds: number): string {
  if (!(seconds > 0)) return '--'
  const units: [size: number, count: number, word: string][] = [
    [DAY, seconds / DAY, '天'],
    [HOUR, (seconds % DAY) / HOUR, '小时'],
    [MINUTE, (seconds % HOUR) / MINUTE, '分'],
    [0, seconds % MINUTE, '秒'],
  ]
  return units
    .filter(([size]) => seconds >= size)
    .map(([, count, word]) => Math.floor(count) + word)
    .join('')
}
