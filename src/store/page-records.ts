/** Texts by the name of their part. Null takes a part away. */
export type ChangedParts = ReadonlyMap<string, string | null>

/** Records that outlive the page. They have parts, so that a small change is a small write. */
export interface PageRecords {
  /** The texts of all parts. */
  read(record: string): Promise<string[]>
  /** Other parts of the record stay. */
  update(record: string, parts: ChangedParts): Promise<void>
  clear(): Promise<void>
}

/** For a browser that can't open its database. There is room for about five million characters. */
export function localRecords(name: string): PageRecords {
  const keyOf = (...rest: string[]) => [name, ...rest].join('\n')
  const keysBelow = (...rest: string[]) =>
    Object.keys(localStorage).filter((key) => key.startsWith(keyOf(...rest, '')))
  return {
    read: async (record) => keysBelow(record).map((key) => localStorage.getItem(key) ?? ''),
    async update(record, parts) {
      for (const [part, text] of parts) {
        if (text === null) localStorage.removeItem(keyOf(record, part))
        else localStorage.setItem(keyOf(record, part), text)
      }
    },
    async clear() {
      for (const key of keysBelow()) localStorage.removeItem(key)
    },
  }
}
