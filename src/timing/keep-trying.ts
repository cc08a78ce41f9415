const FIRST_PAUSE = 2000
const LONGEST_PAUSE = 30_000

/** Asks again and again until there is an answer. Gives nothing once none is wanted any more. */
export async function untilAnswered<Answer>(
  ask: () => Promise<Answer | undefined>,
  isWanted: () => boolean,
): Promise<Answer | undefined> {
  const first = await ask()
  if (first !== undefined || !isWanted()) return first
  return new Promise((resolve) => {
    const end = keepTrying(async () => {
      const answer = isWanted() ? await ask() : undefined
      if (answer === undefined && isWanted()) return
      end()
      resolve(answer)
    })
  })
}

/**
 * Goes on as soon as the network is back, and after growing pauses, because a server can fail alone.
 * Gives back what ends it.
 */
export function keepTrying(load: () => unknown): () => void {
  let pause = FIRST_PAUSE
  let timer: ReturnType<typeof setTimeout> | undefined
  let isLoading = false
  const ended = new AbortController()

  function wait() {
    // Clients that lost the same server don't all come back at the same moment.
    timer = setTimeout(run, pause * (0.5 + Math.random() / 2))
    pause = Math.min(pause * 2, LONGEST_PAUSE)
  }

  async function run() {
    if (isLoading) return
    isLoading = true
    clearTimeout(timer)
    try {
      await load()
    } finally {
      isLoading = false
      if (!ended.signal.aborted) wait()
    }
  }

  function startOver() {
    pause = FIRST_PAUSE
    run()
  }

  window.addEventListener('online', startOver, { signal: ended.signal })
  wait()
  return () => {
    ended.abort()
    clearTimeout(timer)
  }
}
