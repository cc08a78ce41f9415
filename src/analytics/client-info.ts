/** Name and version of what the page runs in, its system and its processor, as the browser says. */
export function readUserAgent(userAgent: string) {
  const [, name, version] = /\b(edg|chrome|firefox|version)\/([\d.]+)/i.exec(userAgent) ?? []
  const names: Record<string, string> = { edg: 'edge', version: 'safari' }
  const [system = ''] = /windows|mac os|android|linux/i.exec(userAgent) ?? []
  const [processor = ''] = /arm64|aarch64|x86_64|win64|wow64|i686/i.exec(userAgent) ?? []
  const lower = name?.toLowerCase() ?? ''
  return {
    browser: name ? `${names[lower] ?? lower}/${version}` : 'other',
    system,
    processor: /win64|x86_64|wow64/i.test(processor) ? 'amd64' : processor,
  }
}

/** What the first reports of a visit tell of the computer, under the server's names. */
export function describeClient(start: number) {
  const { browser, system, processor } = readUserAgent(navigator.userAgent)
  const { body, documentElement } = document
  const hasStorage = 'localStorage' in globalThis ? 1 : 0
  return {
    t_stamp: Math.floor(start / 1000),
    br_nv: browser,
    br_l: navigator.language,
    supp_ck: navigator.cookieEnabled ? 1 : 0,
    sys_vt: system,
    scr_rw: screen.width,
    scr_rh: screen.height,
    br_w: outerWidth,
    br_h: outerHeight,
    html_w: body.clientWidth,
    html_h: body.clientHeight,
    ws_x: screenX,
    ws_y: screenY,
    sc_c: processor,
    scr_sw: documentElement.clientWidth,
    scr_sh: documentElement.clientHeight,
    version: '2.0',
    lage: navigator.language,
    lages: navigator.languages.join(),
    tzone: new Date().getTimezoneOffset(),
    isse: hasStorage,
    iude: hasStorage,
    ca: processor,
  }
}
