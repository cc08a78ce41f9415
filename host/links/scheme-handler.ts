import type { Main } from '../startup/application'
import { routeActionOf } from './scheme-url'

/** Acts on a link of the application's own scheme. */
export async function schemeHandler(main: Main, link: string) {
  await main.whenInited()
  const action = routeActionOf(link)
  if (!action) return
  // Whoever has to sign in gets a window for that.
  if (action.type !== 'openLogin') main.showMainWindow()
  main.$mainWin?.routeAction(action)
}
