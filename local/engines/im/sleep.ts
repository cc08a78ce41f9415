const INTERVAL = 2000

/** While the machine sleeps, timers stand still and the clock goes on. Returns what ends the watch. */
export function afterEverySleep(task: () => void): () => void {
  let last = Date.now()
  const watch = setInterval(() => {
    const now = Date.now()
    if (now - last > 2 * INTERVAL) task()
    last = now
  }, INTERVAL)
  return () => clearInterval(watch)
}
