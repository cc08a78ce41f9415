import { errorText, toPlainData } from './plain-data'
import { isSecretName, maskSecrets } from './secrets'

export type Level = 'error' | 'warn' | 'info'

/** "[2024-05-01 09:08:07] [info] (default) text", with the secrets of the values masked. */
export function formatLine(time: Date, level: Level, scope: string, values: readonly unknown[]) {
  return `[${formatTime(time)}] [${level}] (${scope}) ${toText(values)}`
}

export function toText(values: readonly unknown[]): string {
  return maskSecrets(values.map(valueText).join(' '))
}

function valueText(value: unknown): string {
  try {
    if (value instanceof Error) return errorText(value)
    if (typeof value !== 'object' || value === null) return String(value)
    return JSON.stringify(toPlainData(value, isSecretName))
  } catch {
    // Logging must not be what fails, and a value may throw when it is read.
    return '[unreadable]'
  }
}

export function formatTime(time: Date): string {
  const pad = (part: number) => String(part).padStart(2, '0')
  const day = [time.getFullYear(), time.getMonth() + 1, time.getDate()].map(pad).join('-')
  return `${day} ${[time.getHours(), time.getMinutes(), time.getSeconds()].map(pad).join(':')}`
}
