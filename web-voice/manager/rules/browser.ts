const BROWSERS: [name: string, pattern: RegExp][] = [
  ['Edge', /edge\/([\d.]+)/],
  ['IE', /rv:([\d.]+)\) like gecko/],
  ['IE', /msie ([\d.]+)/],
  ['Firefox', /firefox\/([\d.]+)/],
  ['Opera', /opr.([\d.]+)/],
  ['Chrome', /chrome\/([\d.]+)/],
  ['Safari', /version\/([\d.]+).*safari/],
]

export interface Browser {
  broswer: string
  version: string
}

export function get_broswer_info(userAgent = navigator.userAgent): Browser {
  const text = userAgent.toLowerCase()
  for (const [broswer, pattern] of BROWSERS) {
    const version = pattern.exec(text)?.[1]
    if (version) return { broswer, version }
  }
  return { broswer: '', version: '0' }
}

export function browserName(): string {
  const { broswer, version } = get_broswer_info()
  return `${broswer} ${version}`
}

/** Only Safari on a Mac has versions that can't show a remote screen. */
export function isTooOld({ broswer, version }: Browser, platform = navigator.platform): boolean {
  return broswer === 'Safari' && platform.includes('Mac') && Number.parseFloat(version) < 15
}
