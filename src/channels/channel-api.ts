import { firstValueFrom, from, type ObservableInput } from 'rxjs'
import type { ApiEnvelope, HttpRequestConfig, RequestOptions } from '#common/webapi/types'
import { notify } from '../components/ToastHost/notify'
import { GSON } from '../text/json'
import { userHttp } from '../webapi/http'
import { patience } from '../webapi/patience'

const PC = '/japi/channel/pc'

interface Words {
  /** Without it only a failure is told. */
  success?: string
  /** Where the server gives no words of its own. */
  failure?: string
  noAnswer?: string
}

/** What the user is told of a change. "修改" stands for "修改成功" and "修改失败". */
export type Texts = string | Words

const toWords = (texts: Texts): Words =>
  typeof texts === 'string' ? { success: `${texts}成功`, failure: `${texts}失败` } : texts

/** The same for requests that take other ways. */
export function toasts(texts: Texts): RequestOptions {
  const { success: successToast, failure: errorToast } = toWords(texts)
  return {
    ...(successToast === undefined ? { showErrorToastOnly: true } : { showToast: true }),
    successToast,
    errorToast,
  }
}

/** Reads from the channel server. A refusal is a reply too; nothing means that no answer came in time. */
export const read = <Data = Record<string, unknown>>(
  path: string,
  params: object = {},
  { options, ...config }: HttpRequestConfig = {},
): Promise<ApiEnvelope<Data> | undefined> =>
  userHttp
    .get<Data>(`${PC}/${path}`, { ...config, params, options: { ...patience, ...options } })
    .catch(() => undefined)

/** A refusal is a reply too; nothing means that there was no answer. */
export const replyOf = <Data>(
  request: ObservableInput<ApiEnvelope<Data> | undefined>,
): Promise<ApiEnvelope<Data> | undefined> => firstValueFrom(from(request)).catch(() => undefined)

/** Nothing without a good answer. */
export async function dataOf<Data>(
  request: ObservableInput<ApiEnvelope<Data> | undefined>,
): Promise<Data | undefined> {
  const reply = await replyOf(request)
  return reply?.error === 0 ? (reply.data ?? undefined) : undefined
}

/**
 * For a form that can only save the whole record: what others have changed in it meanwhile stays. Where
 * the newest can't be had, the user is told, and nothing may be saved.
 */
export async function newestOf<Data>(
  request: ObservableInput<ApiEnvelope<Data> | undefined>,
): Promise<Data | undefined> {
  const reply = await replyOf(request)
  if (reply?.error === 0 && reply.data) return reply.data
  notify('info', reply?.msg || '网络繁忙')
  return undefined
}

/** Some servers send the record as text. */
export const recordOf = <Data extends object>(data: Data | string | null | undefined) =>
  typeof data === 'string' ? GSON.parse<Partial<Data>>(data) : (data ?? undefined)

/** What a reply lists, whole or as a page. A failure has the server's words. */
export async function rowsOf<Row>(
  request: ObservableInput<ApiEnvelope<Row[] | { records?: Row[] }> | undefined>,
): Promise<Row[]> {
  const reply = await replyOf(request)
  if (reply?.error !== 0) throw new Error(reply?.msg)
  const data = reply?.data
  return Array.isArray(data) ? data : (data?.records ?? [])
}

/**
 * Changes something at the channel server, and tells the user what came of it unless `texts` is null.
 * Gives nothing where no answer came in time.
 */
export async function change<Data = unknown>(
  path: string,
  fields: object,
  texts: Texts | null = {},
): Promise<ApiEnvelope<Data> | undefined> {
  const options = { ...patience, ...(texts !== null && toasts(texts)) }
  const reply = await userHttp
    .post<Data>(`${PC}/${path}`, fields, { options })
    .catch(() => undefined)
  if (!reply && texts !== null) notify('error', toWords(texts).noAnswer ?? '网络繁忙')
  return reply
}
