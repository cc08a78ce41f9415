import { crashReporter } from 'electron'

/** Dumps of crashed processes stay on this machine. */
export function startCrashDumps(): void {
  crashReporter.start({
    productName: 'ZVChannelClient',
    companyName: 'Zerva',
    uploadToServer: false,
    ignoreSystemCrashHandler: false,
  })
}
