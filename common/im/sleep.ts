const INTERVAL = 2000

/** Timers stand still while the machine sleeps, the clock doesn't. Returns what ends the watch. */
export function afterEverySleep(task: () => void): () => void {
  let last = Date.now()
  const watch = setInterval(() => {
    const now = Date.now()
    if (now - last > 2 * INTERVAL) task()
    last = now
  }, INTERVAL)
  return () => clearInterval(watch)
}
