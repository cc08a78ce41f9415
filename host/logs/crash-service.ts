/*
 * Derives the envelope URL and the key header from the service address and posts the event as
 * three lines of JSON. The reply isn't read; a failed connection or the time limit rejects the
 * promise.
 */
import type { CrashEvent } from './crash-event'

const LONGEST_SENDING_MS = 10_000

/** Sends an event to the service at "https://<public key>@<host>/<project number>". */
export async function sendCrashEvent(serviceAddress: string, event: CrashEvent): Promise<void> {
  const { origin, username, pathname } = new URL(serviceAddress)
  // "/reports/42" gives the folder "/reports" and project 42; "/42" gives an empty folder.
  const [, folder = '', project] = /^(.*)\/(\d+)$/.exec(pathname) ?? []
  await fetch(`${origin}${folder}/api/${project}/envelope/`, {
    method: 'POST',
    headers: {
      'Content-Type': 'application/x-sentry-envelope',
      'X-Sentry-Auth': `Sentry sentry_version=7, sentry_key=${username}`,
    },
    body: `{"event_id":"${event.id}"}\n{"type":"event"}\n${event.text}\n`,
    signal: AbortSignal.timeout(LONGEST_SENDING_MS),
  })
}
