import { application } from './application.ts'

let started: Electron.CrashReporterStartOptions | null = null
let uploadToServer = false
const parameters = new Map<string, string>()

/** Keeps what it is told. It sends nothing, so there are no reports. */
export const crashReporter = {
  start(options) {
    if (options.uploadToServer !== false && !options.submitURL) {
      throw new Error('submitURL must be specified when uploadToServer is true')
    }
    started = { productName: application.name, ...options }
    uploadToServer = options.uploadToServer !== false
    for (const [key, value] of Object.entries(options.extra ?? {})) parameters.set(key, value)
  },
  getLastCrashReport: () => null,
  getUploadedReports: () => [],
  getUploadToServer: () => uploadToServer,
  setUploadToServer(upload) {
    if (started) uploadToServer = upload
  },
  getParameters: () => Object.fromEntries(parameters),
  addExtraParameter(key, value) {
    parameters.set(key, value)
  },
  removeExtraParameter(key) {
    parameters.delete(key)
  },
} satisfies Electron.CrashReporter

export function crashReporterOptions(): Electron.CrashReporterStartOptions | null {
  return started
}
