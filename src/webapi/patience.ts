import type { RequestOptions } from '#common/webapi/types'

/** For requests that somebody waits for, or that are repeated: one that hangs would hold up the next. */
export const patience = { timeout: 15_000 } satisfies RequestOptions
