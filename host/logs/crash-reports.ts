import { app } from 'electron'
import { getVersion } from '../config/application'
import { env } from '../config/env'
import { toCrashEvent } from './crash-event'
import { sendCrashEvent } from './crash-service'
import { logFile } from './log-files'
import { logger } from './logger'

export interface CrashReports {
  captureException(error: unknown): void
}

interface Settings {
  environment: string
  release: string
  /** Share of the errors that are reported, 0 to 1. */
  sampleRate: number
  /** Empty: nothing is sent. */
  serviceAddress: string
  /** Takes every reported event as a line of JSON. */
  keep?: (event: string) => void
}

export function createCrashReports(settings: Settings): CrashReports {
  return {
    captureException(error) {
      if (Math.random() >= settings.sampleRate) return
      try {
        const event = toCrashEvent(error, {
          environment: settings.environment,
          release: settings.release,
        })
        settings.keep?.(event.text)
        if (settings.serviceAddress) {
          sendCrashEvent(settings.serviceAddress, event).catch(() => {})
        }
      } catch {
        // An error raised here would end the process, since the error hooks call this.
      }
    },
  }
}

const build = {
  release: `${env.EXECUTABLE_NAME}@${getVersion()}`,
  serviceAddress: env.CRASH_REPORT_DSN ?? '',
}

export const crashReports = createCrashReports(
  app.isPackaged
    ? { ...build, environment: 'master', sampleRate: 0.01 }
    : {
        ...build,
        environment: 'dev',
        sampleRate: 1,
        keep: (event) => logFile('crash-reports.jsonl').append(event),
      },
)

/** Reports what nobody caught, and keeps the process running. */
export function watchProcessErrors(): void {
  process.on('unhandledRejection', (reason) => {
    logger.error('unhandledRejection', reason)
    crashReports.captureException(reason)
  })
  process.on('uncaughtExceptionMonitor', (error) => {
    logger.error('uncaughtException', error)
    crashReports.captureException(error)
  })
  // The monitor has reported it. A handler must exist, or the exception would end the process.
  process.on('uncaughtException', () => {})
}
