import { imLog } from '../im-log'

/** A callback that only leaves a line in the log. */
export const logged =
  (text: string) =>
  (...values: unknown[]) =>
    imLog.user.info(text, ...values)
