import { maxBy } from 'es-toolkit'

/**
 * The engine's name of the device that pages know by this label. The browser puts words around names,
 * and some names begin like others.
 */
export function findDevice(names: readonly string[], label: string): string | undefined {
  if (!label) return undefined
  const within = names.filter((name) => name && label.includes(name))
  return maxBy(within, (name) => name.length) ?? names.find((name) => name.includes(label))
}
