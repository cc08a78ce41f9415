/**
 * Drops answers that come too late. A place that shows what it loads has one of these; a newer load
 * there makes every earlier answer late.
 *
 *     const isWanted = this.#history.start()
 *     const reply = await http.get(…)
 *     if (!isWanted()) return
 */
export class LatestLoad {
  #newest?: () => boolean

  /** Tells from now on whether this load is still the newest. */
  start(): () => boolean {
    const isWanted = () => this.#newest === isWanted
    this.#newest = isWanted
    return isWanted
  }

  /** For a place that closes: no answer is wanted any more. */
  end(): void {
    this.#newest = undefined
  }
}
