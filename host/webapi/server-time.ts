import { env } from '../config/env'
import { http } from './main-http'

/** Whole seconds that this computer's clock is ahead of the server's, once known. */
let timeDiff: number | undefined
let running: Promise<void> | undefined

/** Asks the server for its time; all who ask meanwhile wait for the same answer. */
export function syncTimeFromServer(): Promise<void> {
  running ??= sync().finally(() => {
    running = undefined
  })
  return running
}

async function sync(): Promise<void> {
  try {
    const { data } = await http<number>({
      url: '/api/v1/timestamp',
      baseURL: env.MAIN_URL,
      options: { timeout: 5000 },
    })
    if (data) timeDiff = localSeconds() - data
  } catch {
    // The next read asks again.
  }
}

/** Whole seconds on the server's clock; on this computer's while the server can't be asked. */
export async function getNowTimeInServer(): Promise<number> {
  if (timeDiff === undefined) await syncTimeFromServer()
  return estimateTimeInServer()
}

/** The same for who can't wait for the server: before its first answer it is this computer's time. */
export const estimateTimeInServer = (): number => localSeconds() - (timeDiff ?? 0)

const localSeconds = () => Math.floor(Date.now() / 1000)
