import type { RequestOptions } from '#common/webapi/types'

/** Whoever signs in waits in a window that can't be closed meanwhile. */
export const patience: RequestOptions = { timeout: 15_000 }
