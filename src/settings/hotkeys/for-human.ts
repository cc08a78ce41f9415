import type {} from '#bridge/globals'

type System = typeof hostChannel.environment.platform

export const firstChatUpperCase = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

const NUMPAD_SIGNS: Record<string, string> = { plus: '+', '-': '-', '*': '*', '/': '/', '.': '.' }

/** What the keys of a combination's text are called on the user's own keyboard. */
export function normalizeForHuman(
  hotKey: string,
  system: System = hostChannel.environment.platform,
): string {
  const text = hotKey
    .toLowerCase()
    .replace(/\s/g, '')
    .replace('option', 'Alt')
    .replace(/commandorcontrol|cmdorctrl/, 'CommandOrControl')
    .replace(/numpad(\d+|[plus.\-*/|]+)/, (_all, key: string) =>
      key in NUMPAD_SIGNS ? `num ${NUMPAD_SIGNS[key]}` : `num${key}`,
    )
    .split('+')
    .map(firstChatUpperCase)
    .join('+')
  if (system === 'mac') {
    return text
      .replace('Ctrl', '⌃')
      .replace(/Meta|CommandOrControl|Command/i, '⌘')
      .replace(/Alt|Option/, '⌥')
  }
  if (system === 'other') return text
  return text
    .replace(/CommandOrControl|Command/, 'Ctrl')
    .replace('Option', 'Alt')
    .replace('Meta', 'Win')
}
