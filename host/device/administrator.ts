import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { isWindows } from '../config/system'

/** Only Windows tells its administrators apart; elsewhere the question doesn't arise. */
export function isAdministrator(): boolean {
  if (!isWindows()) return true
  try {
    // Windows lists this folder to elevated processes only. Asking a system tool takes far longer.
    readdirSync(join(process.env.SystemRoot ?? 'C:\\Windows', 'System32', 'config'))
    return true
  } catch {
    return false
  }
}
