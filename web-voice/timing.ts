/**
 * Runs a step again and again, never sooner than the period after the one before it, until the
 * answered function is called. Display frames would end with the window's visibility.
 */
export function runEvery(period: number, step: () => void): () => void {
  let timer = setTimeout(run, period)
  function run() {
    timer = setTimeout(run, period)
    step()
  }
  return () => clearTimeout(timer)
}
