import { randomUUID } from 'node:crypto'
import { toPlainData } from './plain-data'
import { isSecretName, maskSecrets } from './secrets'

/** Fields in which transport errors and replies keep headers, bodies and query values. */
const exchangeFields = new Set([
  'config',
  'request',
  'response',
  'originResponse',
  'headers',
  'body',
  'data',
  'params',
  'query',
])

const MOST_CAUSES = 5

export interface CrashEvent {
  id: string
  /** JSON text, free of requests and secrets. */
  text: string
}

/** The error in the form of the crash-report service. */
export function toCrashEvent(
  error: unknown,
  build: { environment: string; release: string },
): CrashEvent {
  const id = randomUUID().replaceAll('-', '')
  const event = {
    event_id: id,
    timestamp: Date.now() / 1000,
    platform: 'node',
    level: 'error',
    ...build,
    exception: { values: withCauses(error).map(describe) },
    extra: error instanceof Error ? toReportable({ ...error }) : {},
  }
  const text = JSON.stringify(event, (_, value) =>
    typeof value === 'string' ? withoutQueryValues(maskSecrets(value)) : value,
  )
  return { id, text }
}

/** A copy that may leave the machine. */
export const toReportable = (value: unknown) =>
  toPlainData(value, (name) => exchangeFields.has(name) || isSecretName(name))

const withoutQueryValues = (text: string) =>
  text.replace(/([?&][\w.%[\]-]+=)[^&#\s"'\\)]+/g, '$1***')

/** The service wants the innermost cause first. */
function withCauses(error: unknown): unknown[] {
  const errors = [error]
  for (let cause = causeOf(error); cause && errors.length < MOST_CAUSES; cause = causeOf(cause)) {
    errors.unshift(cause)
  }
  return errors
}

const causeOf = (error: unknown) => (error instanceof Error ? error.cause : undefined)

function describe(error: unknown) {
  if (!(error instanceof Error)) {
    const value = typeof error === 'string' ? error : JSON.stringify(toReportable(error))
    return { type: 'Error', value }
  }
  return {
    type: error.name,
    value: error.message,
    stacktrace: { frames: stackFrames(error.stack ?? '') },
  }
}

/** The service wants the outermost call first. */
function stackFrames(stack: string) {
  return [...stack.matchAll(/^ +at (?:(.+) \()?(.+?):(\d+):(\d+)\)?$/gm)]
    .map(([, name, filename, line, column]) => ({
      function: name ?? '?',
      filename,
      lineno: Number(line),
      colno: Number(column),
    }))
    .reverse()
}
