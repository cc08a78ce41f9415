import type { Main } from '../startup/application'

/** Acts on a link of the application's own scheme. There is none that leads anywhere yet. */
export async function schemeHandler(main: Main, _link: string) {
  await main.whenInited()
}
