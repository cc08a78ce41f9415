import { toast } from 'react-toastify/unstyled'
import { firstValueFrom, type Observable } from 'rxjs'
import type {} from '#bridge/globals'
import type { ApiEnvelope } from '#common/webapi/types'

interface Choice {
  multiple?: boolean
  accept?: string
  maxCount?: number
}

/**
 * Lets the user choose files, and answers nothing when the picker is closed. Failures have words for
 * the user.
 */
export async function uploadExcel({
  multiple = false,
  accept = '.xls, .xlsx, .csv',
  maxCount = Number.POSITIVE_INFINITY,
}: Choice = {}): Promise<File[] | undefined> {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', multiple, accept })
  const isClosed = await new Promise<boolean>((resolve) => {
    input.addEventListener('change', () => resolve(false))
    input.addEventListener('cancel', () => resolve(true))
    input.click()
  })
  if (isClosed) return undefined
  const files = [...(input.files ?? [])]
  if (files.length === 0) throw new Error('请先选择文件')
  if (files.length > maxCount) throw new Error(`最多支持${maxCount}个文件`)
  return files
}

/**
 * Has the host download and open the spreadsheet that a reply names.
 */
export async function downloadExcel(
  reply: Observable<ApiEnvelope<{ downloadExcelUrl?: string }>>,
): Promise<void> {
  try {
    const { error, msg, data } = await firstValueFrom(reply)
    if (error !== 0) toast.info(msg || FAILED)
    else if (data?.downloadExcelUrl) await api.downloadFile(data.downloadExcelUrl, true)
  } catch {
    toast.info(FAILED)
  }
}

const FAILED = '网络错误，请稍后再试~'
