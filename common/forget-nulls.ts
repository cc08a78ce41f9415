/**
 * Servers write null for what there is nothing of, a list without entries for one. Defaults take the
 * place of what is undefined. No recursion: how deep it goes is up to whoever wrote it.
 */
export function forgetNulls(record: object): void {
  const open = [record]
  for (let next = open.pop(); next; next = open.pop()) {
    const fields = next as Record<string, unknown>
    for (const [key, field] of Object.entries(fields)) {
      if (field === null) fields[key] = undefined
      else if (typeof field === 'object') open.push(field)
    }
  }
}
