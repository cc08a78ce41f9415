import { installPackages } from './install.mjs'
import { main } from './script.mjs'

/** Goes before what can't begin without them. */
await main(async () => {
  installPackages()
  return 0
})
