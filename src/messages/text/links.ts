import { COMMON_REGEX } from '../../text/patterns'
import type { TextPayloadPart } from './parts'

/** The server may name another pattern than the built-in one. */
export function toLinkPattern(configured: unknown): RegExp {
  try {
    if (configured && typeof configured === 'string') return new RegExp(configured, 'gi')
  } catch {
    console.error('The configured link pattern is none')
  }
  return new RegExp(COMMON_REGEX.link, 'gi')
}

/** Two dots in a row stand in no link. */
export const matchLinks = (text: string, pattern: RegExp): RegExpExecArray[] =>
  [...text.matchAll(pattern)].filter(([link]) => link && !/\.\./.test(link))

/** Cuts the links out of the plain texts, and lists the first of each. */
export function findLinks(parts: readonly TextPayloadPart[], pattern: RegExp) {
  const firstLinks: string[] = []
  const cut = parts.flatMap((part) => {
    pattern.lastIndex = 0
    if (part.type !== 'text' || !pattern.test(part.value)) return part
    pattern.lastIndex = 0
    const links = matchLinks(part.value, pattern)
    if (!links[0]) return part
    firstLinks.push(links[0][0])
    return cutAt(part.value, links)
  })
  return { parts: cut, firstLinks }
}

function cutAt(text: string, links: readonly RegExpExecArray[]): TextPayloadPart[] {
  const parts: TextPayloadPart[] = []
  const addText = (value: string) => value && parts.push({ type: 'text', value })
  let start = 0
  for (const { 0: link, index } of links) {
    addText(text.slice(start, index))
    if (link.startsWith('http')) parts.push({ type: 'link', value: link, link })
    else addText(link)
    start = index + link.length
  }
  addText(text.slice(start))
  return parts
}
