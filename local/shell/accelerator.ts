const MODIFIERS: Record<string, string> = {
  ctrl: 'Ctrl',
  control: 'Ctrl',
  commandorcontrol: 'Ctrl',
  cmdorctrl: 'Ctrl',
  command: 'Super',
  cmd: 'Super',
  super: 'Super',
  meta: 'Super',
  alt: 'Alt',
  option: 'Alt',
  altgr: 'AltGr',
  shift: 'Shift',
}

const NAMED_KEYS = new Set(
  `capslock numlock scrolllock tab space backspace delete insert enter up down left right home end
  pageup pagedown escape volumeup volumedown volumemute medianexttrack mediaprevioustrack mediastop
  mediaplaypause printscreen num0 num1 num2 num3 num4 num5 num6 num7 num8 num9 numdec numadd numsub
  nummult numdiv`.split(/\s+/),
)

const SAME_KEY: Record<string, string> = { return: 'enter', esc: 'escape' }

/** Characters typed with Shift, each above its key on the US keyboard. */
const SHIFTED = ')!@#$%^&*(:+<_>?~{|}"'
const UNSHIFTED = "0123456789;=,-./`[\\]'"

function readKey(token: string): { key: string; shifted: boolean } | null {
  const name = SAME_KEY[token] ?? token
  if (name === 'plus') return { key: '=', shifted: true }
  if (NAMED_KEYS.has(name) || /^f([1-9]|1\d|2[0-4])$/.test(name) || /^[a-z]$/.test(name)) {
    return { key: name, shifted: false }
  }
  if (name.length !== 1) return null
  const above = SHIFTED.indexOf(name)
  if (above >= 0) return { key: UNSHIFTED.charAt(above), shifted: true }
  return UNSHIFTED.includes(name) ? { key: name, shifted: false } : null
}

/**
 * One spelling for every way to write the same keys ("CmdOrCtrl+Esc" and "escape + control"), or
 * null where the text names no key. As in Electron, the last token that is no modifier decides.
 */
export function normalizeAccelerator(accelerator: string): string | null {
  const modifiers = new Set<string>()
  let key: string | null = null
  for (const part of accelerator.split('+')) {
    const token = part.trim().toLowerCase()
    if (!token) continue
    const modifier = MODIFIERS[token]
    if (modifier) {
      modifiers.add(modifier)
      continue
    }
    const read = readKey(token)
    if (read?.shifted) modifiers.add('Shift')
    key = read?.key ?? null
  }
  return key && [...[...modifiers].sort(), key].join('+')
}
