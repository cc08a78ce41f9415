import { startApplication } from './application.mjs'
import { build } from './build.mjs'
import { endChild, exitCode } from './children.mjs'
import { prepareShell } from './install.mjs'
import { openPlatform, printAccount } from './platform.mjs'
import { main, whenInterrupted } from './script.mjs'
import { readSettings } from './settings.mjs'

await main(async () => {
  const settings = readSettings(process.argv.slice(2))
  const electron = prepareShell()
  await build()
  const platform = await openPlatform(settings)
  printAccount(platform, settings.dataFolder)
  const application = startApplication({ ...settings, addresses: platform.addresses, electron })
  whenInterrupted(() => endChild(application))
  const code = await exitCode(application)
  await platform.close()
  return code
})
