import { imLog } from '../im-log'

/**
 * A callback that only leaves a line in the log, with its first value: that names what it is about,
 * and what people say may be among the others.
 */
export const logged = (text: string) => (subject?: unknown) => imLog.user.info(text, subject)
