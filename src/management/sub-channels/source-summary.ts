interface Source {
  id: string | number
  name: string
}

/** Says in one line which topics or publishers were chosen. */
export function formatSourceSummary(sources: readonly Source[], affix = ''): string {
  const [first] = sources
  if (!first) return '无'
  const name = `${affix}${first.name}${affix}`
  return sources.length > 1 ? `${name}等 ${sources.length} 个` : name
}
