/** What the library writes to the page's console, for those who look into a fault. */
export const ZvrtcLogger = {
  is_print_log: false,

  /** Users' own consoles stay quiet. */
  init(environment: string): void {
    if (environment !== 'on_line') this.is_print_log = true
  },

  set_log_switch(isOn: boolean): void {
    this.is_print_log = isOn
  },

  log(...parts: unknown[]): void {
    if (this.is_print_log) console.log('[zvrtc sdk]', ...parts)
  },
}
