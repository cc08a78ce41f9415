import type { RequestOptions } from '#common/webapi/types'

/** For requests that somebody waits for: he may try again after that time. */
export const patience = { timeout: 15_000 } satisfies RequestOptions
