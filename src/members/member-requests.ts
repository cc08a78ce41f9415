import { change } from '../channels/channel-api'

interface Toasts {
  success: string
  failure?: string
}

/** Whether it worked, which the user is told as well. */
export async function postWithToasts(
  path: string,
  fields: object,
  { success, failure = '请求失败' }: Toasts,
): Promise<boolean> {
  const reply = await change(path, fields, { success, failure, noAnswer: failure })
  return reply?.error === 0
}
