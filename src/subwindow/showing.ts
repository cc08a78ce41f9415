let showing = new AbortController()

/** Is aborted when the window hides or closes: what was begun in one showing ends with it. */
export const thisShowing = (): AbortSignal => showing.signal

export function endShowing(): void {
  showing.abort()
  showing = new AbortController()
}
