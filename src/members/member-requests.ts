import { notify } from '../components/ToastHost/notify'
import { userHttp } from '../webapi/http'

interface Toasts {
  success: string
  failure?: string
}

/** Whether it worked, which the user is told as well. */
export async function postWithToasts(
  path: string,
  fields: object,
  { success: successToast, failure: errorToast = '请求失败' }: Toasts,
): Promise<boolean> {
  const options = { showToast: true, successToast, errorToast }
  const reply = await userHttp
    .post(`/japi/channel/pc/${path}`, fields, { options })
    .catch(() => undefined)
  if (!reply) notify('error', errorToast)
  return reply?.error === 0
}
