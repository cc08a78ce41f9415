import { join } from 'node:path'
import { app } from 'electron'

/** A file that is shipped beside the code. */
export const resource = (...path: string[]) => join(app.getAppPath(), 'resources', ...path)
