const NEEDED = 10
const PAUSE = 300

let clicks = 0
let reset: ReturnType<typeof setTimeout>

/** Ten quick clicks open the developer tools. */
export function openDevToolsByClicks(): void {
  clearTimeout(reset)
  clicks++
  if (clicks === NEEDED) {
    api.openDevTools()
    clicks = 0
  }
  reset = setTimeout(() => {
    clicks = 0
  }, PAUSE)
}
