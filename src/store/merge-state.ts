type Structure = Record<string, unknown>

const isStructure = (value: unknown): value is Structure =>
  typeof value === 'object' && value !== null

/**
 * Lays source over target in place, so that parts which stay the same keep their identity and views
 * of them don't redraw. The deep form brings target to equal source; the shallow one keeps keys that
 * source lacks, but a nested record still comes to equal its new value.
 */
export function mergeState<Target>(target: Target, source: unknown, deep = false): Target {
  if (!isStructure(target) || !isStructure(source)) return source as Target
  if (deep) return toEqual(target, source) as Target
  for (const [key, value] of Object.entries(source))
    (target as Structure)[key] = next(target, key, value)
  return target
}

/** What stands under the key afterwards: the old value, brought up to date, where it can stay. */
function next(target: Structure, key: string, value: unknown): unknown {
  const old = target[key]
  return isStructure(old) && isStructure(value) ? toEqual(old, value) : value
}

function toEqual(target: Structure, source: Structure): Structure {
  if (Array.isArray(target) !== Array.isArray(source)) return source
  const changes: [key: string, value: unknown][] = []
  for (const [key, value] of Object.entries(source)) {
    const newValue = next(target, key, value)
    if (!Object.hasOwn(target, key) || !Object.is(newValue, target[key])) {
      changes.push([key, newValue])
    }
  }
  const removed = Object.keys(target).filter((key) => !Object.hasOwn(source, key))
  if (changes.length === 0 && removed.length === 0) return target
  if (changes.length === Object.keys(source).length) return source

  for (const [key, value] of changes) target[key] = value
  if (Array.isArray(target) && Array.isArray(source)) target.length = source.length
  else for (const key of removed) delete target[key]
  return target
}
