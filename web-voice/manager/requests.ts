import { LogLevel, LogNameCode, ReportErrorCode } from '#common/voice/signalling/schema.js'
import { toJson } from '../json'
import { LogReporterApi } from '../log-reporter'
import { ZvrtcLogger } from '../logger'
import type { RpcClient } from '../signalling/rpc-client'
import type { Manager } from './manager'

interface Answered<Answer> {
  answer: Answer
  isError: boolean
  /** Then the answer has no fields. */
  isTimeout: boolean
}

type Callback<Answer> = (answer: Answer, isTimeout: boolean) => void

/** How the service's logs name a request and its errors. */
interface Names {
  name: string
  code: LogNameCode
  error: 'JOIN_CHANNEL' | 'LEAVE_CHANNEL' | `${'' | 'UN'}MUTE_VOICE` | `${Way}_STREAM`
}

/** What isn't named like all others. */
const REFUSAL_TEXTS: { [Error in Names['error']]?: string } = {
  UNSUBSCRIBE_STREAM: 'ET_SDK_UNSUBSCRIBE_STREAM_SEND_ERR',
}

type Way = `${'' | 'UN'}PUBLISH` | `${'' | 'UN'}SUBSCRIBE`

export const join_channel = toRoom(
  { name: 'join_channel', code: LogNameCode.L_CODE_JOIN, error: 'JOIN_CHANNEL' },
  (client) => client.join_channel,
)
export const leave_channel = toRoom(
  { name: 'leave_channel', code: LogNameCode.L_CODE_LEAVE, error: 'LEAVE_CHANNEL' },
  (client) => client.leave_channel,
)
export const mute = toRoom(
  { name: 'mute', code: LogNameCode.L_CODE_MUTE, error: 'MUTE_VOICE' },
  (client) => client.mute,
)
export const unmute = toRoom(
  { name: 'unmute', code: LogNameCode.L_CODE_UNMUTE, error: 'UNMUTE_VOICE' },
  (client) => client.unmute,
)
export const publish_stream = toStreamServer(
  { name: 'publish_stream', code: LogNameCode.L_CODE_PUBLISH, error: 'PUBLISH_STREAM' },
  (client) => client.publish_stream,
)
export const subscribe_stream = toStreamServer(
  { name: 'subscribe_stream', code: LogNameCode.L_CODE_SUBSCRIBE, error: 'SUBSCRIBE_STREAM' },
  (client) => client.subscribe_stream,
)
export const unpublish_stream = toStreamServer(
  {
    name: 'unpublish_stream',
    code: LogNameCode.L_CODE_UNPUBLISH_STREAM,
    error: 'UNPUBLISH_STREAM',
  },
  (client) => client.unpublish_stream,
)
export const unsubscribe_stream = toStreamServer(
  {
    name: 'unsubscribe_stream',
    code: LogNameCode.L_CODE_UNSUBSCRIBE_STREAM,
    error: 'UNSUBSCRIBE_STREAM',
  },
  (client) => client.unsubscribe_stream,
)

function toRoom<Message extends object, Answer extends { result: number }>(
  names: Names,
  operation: (client: RpcClient) => (message: Message, cb: Callback<Answer>) => void,
) {
  return (manager: Manager, message: Message) =>
    ask<Answer>(manager, names, message, (client, cb) => operation(client)(message, cb))
}

function toStreamServer<Message extends object, Answer extends { result: number }>(
  names: Names,
  operation: (
    client: RpcClient,
  ) => (server: number, message: Message, cb: Callback<Answer>) => void,
) {
  return (manager: Manager, message: Message) =>
    ask<Answer>(manager, names, message, (client, cb) =>
      operation(client)(manager.state.stream_server_id, message, cb),
    )
}

/** Without a connection nothing is sent, and nothing answered. */
function ask<Answer extends { result: number }>(
  manager: Manager,
  names: Names,
  message: object,
  send: (client: RpcClient, cb: Callback<Answer>) => void,
): Promise<Answered<Answer>> {
  return new Promise((resolve) => {
    const client = manager.websock_client
    if (!client) {
      ZvrtcLogger.log('websock client is null')
      return
    }
    send(client, (answer, isTimeout) => {
      const isError = isTimeout || answer.result !== 0
      report(manager, names, message, { answer, isError, isTimeout })
      resolve({ answer, isError, isTimeout })
    })
  })
}

function report(
  { base_info }: Manager,
  { name, code, error }: Names,
  message: object & { stream_id?: string },
  { answer, isError, isTimeout }: Answered<object>,
) {
  const level = isError ? LogLevel.LOG_ERROR : LogLevel.LOG_NORMAL
  const text = `${name}_request : ${toJson(message)}, ${name}_resp : ${toJson(answer)}`
  LogReporterApi.report_log(text, code, level)
  if (!isError) return
  const stream_id = error.endsWith('_STREAM') ? message.stream_id : undefined
  const [key, errorText] = isTimeout
    ? ([`ET_SDK_${error}_TIMEOUT`, `sdk_${error.toLowerCase()}_timeout`] as const)
    : ([
        `ET_SDK_${error}_SEND_ERR`,
        REFUSAL_TEXTS[error] ?? `sdk_${error.toLowerCase()}_send_err`,
      ] as const)
  LogReporterApi.report_error_code(base_info, ReportErrorCode[key], errorText, stream_id)
  if (isTimeout) LogReporterApi.report_log(errorText)
}
