import { app } from 'electron'
import { getAppId } from './config/application'
import { isWindows } from './config/system'
import { thisStart } from './config/this-start'
import { takePageLog } from './ipc/reports'
import { watchProcessErrors } from './logs/crash-reports'
import { logger } from './logs/logger'
import { Main } from './startup/application'
import { setApplicationMenu } from './startup/application-menu'
import { installPowerHooks } from './startup/power-hooks'
import { registerPageScheme } from './windows/pages'

watchProcessErrors()
installPowerHooks()

app.disableHardwareAcceleration()
app.commandLine.appendSwitch('disable-software-rasterizer')
app.commandLine.appendSwitch('disable-gpu')
// A window in the tray keeps its timers, which its connections live by.
app.commandLine.appendSwitch('disable-background-timer-throttling')
// Lets a page stop moving pictures that are too large to be drawn again and again.
app.commandLine.appendSwitch('enable-blink-features', 'CSSImageAnimation')
app.commandLine.appendSwitch('autoplay-policy', 'no-user-gesture-required')
// There the voice service has no other address.
if (thisStart.localPlatform) app.commandLine.appendSwitch('allow-loopback-in-peer-connection')
registerPageScheme()
setApplicationMenu()
if (isWindows()) app.setAppUserModelId(getAppId())

app.on('render-process-gone', (_event, _page, details) =>
  logger.info('app:render-process-gone', details),
)
app.on('child-process-gone', (_event, details) => logger.info('app:child-process-gone', details))

Main.run().then((isOnlyInstance) => {
  if (!isOnlyInstance) return
  logger.info('Main run success')
  process.on('SIGINT', exitNow)
  takePageLog()
})

function exitNow() {
  console.log('Exit now!')
  try {
    app.quit()
  } finally {
    app.exit()
  }
}
