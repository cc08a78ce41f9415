/** Ids of the messages that analytics know to have been seen. */
const exposed = new Set<string>()

/** From now on messages are reported again. */
export const resetAllExposedMessages = () => exposed.clear()
