import { createAction } from '@reduxjs/toolkit'
import type { CaptureMethod, CaptureResult } from '#common/ipc/general'
import { notify } from '../../components/ToastHost/notify'
import { defaultLogger } from '../../log/page-log'
import { getStore } from '../../store/app-store'

/** The user has taken a picture of the screen, or thought better of it. */
export const screenshotSuccess = createAction<CaptureResult>('hotkeys/screenshotSuccess')

let isPending = false

/** One at a time. */
export async function takeScreenshot(method: CaptureMethod): Promise<void> {
  if (isPending) return
  isPending = true
  try {
    getStore().dispatch(screenshotSuccess(await api.screenshot({ method })))
  } catch (error) {
    defaultLogger.warn('No screenshot', error)
    notify('error', '截图失败')
  } finally {
    isPending = false
  }
}
