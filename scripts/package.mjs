import { installPackages } from './install.mjs'
import { main } from './script.mjs'

await main(async () => {
  installPackages()
  const { makeInstallers } = await import('./installers.mjs')
  await makeInstallers(process.argv[2])
  return 0
})
