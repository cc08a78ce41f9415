const HYPHEN = '-'

/** What a nickname has at each place of the rule's example; nothing where the rule has no parts. */
export function splitByRule(nickname: string, example: string): string[] | undefined {
  if (!example.includes(HYPHEN)) return undefined
  const parts = nickname.split(HYPHEN)
  return example.split(HYPHEN).map((_, place) => parts[place] ?? '')
}

/** Whoever fills no part has no nickname. */
export const joinParts = (parts: readonly string[]): string =>
  parts.some(Boolean) ? parts.join(HYPHEN) : ''
