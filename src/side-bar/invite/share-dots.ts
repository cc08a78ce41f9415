/** Kinds of sub-channels as analytics number them. Live rooms have none. */
export const shareTypeCodes: Readonly<Record<number, number | undefined>> = { 1: 1, 2: 2, 3: 3 }
