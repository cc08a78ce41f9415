import { imLog } from '../im-log'

/** A callback that only leaves a line in the log, with what it is about. What people say follows. */
export const logged = (text: string) => (subject?: unknown) => imLog.user.info(text, subject)
