/**
 * The fields of a query text.
 * @offered
 */
export function getQuery(text: string): Record<string, string> {
  return Object.fromEntries([...new URLSearchParams(text)].filter(([name]) => name))
}

interface Ditch {
  query: string
  /** What the analytics of a channel page add to their fields. */
  ext: { _url_source?: number; _com_chan?: string }
}

const FROM_PARTNER = 46

/** The partner whose page led here, if the page's address names one. */
export function getDitchParams(address = location.href): Ditch {
  const name = /\WditchName=(\w+)/i.exec(address)?.[1]
  if (!name) return { query: '', ext: {} }
  return { query: `ditchName=${name}`, ext: { _url_source: FROM_PARTNER, _com_chan: name } }
}
