/**
 * How the host answers a call. A failure travels as data, so that the page gets the handler's own
 * message: Electron puts words of its own in front of a thrown one.
 */
export type HostReply<Value> = { ok: true; value: Value } | { ok: false; message: string }
