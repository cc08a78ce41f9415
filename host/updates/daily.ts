/** A computer that sleeps stops its timers, so that a long one would come hours late. */
const LONGEST_WAIT = 60 * 60 * 1000

/** The next moment of a schedule that begins with second, minute and hour and holds every day. */
export function nextTime(schedule: string, now: Date): Date {
  const [second = 0, minute = 0, hour = 0] = schedule.split(' ').map(Number)
  const next = new Date(now)
  next.setHours(hour, minute, second, 0)
  if (next <= now) next.setDate(next.getDate() + 1)
  return next
}

/** Acts once a day until the returned function is called. */
export function everyDay(schedule: string, act: () => void): () => void {
  let next = nextTime(schedule, new Date())
  let timer: NodeJS.Timeout
  const wait = () => {
    timer = setTimeout(look, Math.min(next.getTime() - Date.now(), LONGEST_WAIT))
  }
  function look() {
    if (Date.now() >= next.getTime()) {
      next = nextTime(schedule, new Date())
      act()
    }
    wait()
  }
  wait()
  return () => clearTimeout(timer)
}
