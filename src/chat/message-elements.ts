/** The element of a message in the list, as long as it is drawn. */
export const getSequenceTarget = (sequence: number): HTMLElement | null =>
  document.getElementById(`seq-${sequence}`)

/**
 * The same by the id under which the list shows the message.
 * @offered
 */
export const getMessageTarget = (id: string): HTMLElement | null =>
  document.querySelector(`[data-id="${CSS.escape(id)}"]`)
