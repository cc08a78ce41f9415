/** Ids of the messages that analytics know to have been seen. */
const exposed = new Set<string>()

/** From now on messages are reported again. */
export const resetAllExposedMessages = () => exposed.clear()

/** Whether analytics don't know it yet. */
export function isFirstExposure(id: string): boolean {
  if (exposed.has(id)) return false
  exposed.add(id)
  return true
}
