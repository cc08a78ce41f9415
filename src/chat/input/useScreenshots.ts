import { useEffect, useEffectEvent } from 'react'
import type { CaptureResult } from '#common/ipc/general'
import { dot } from '../../analytics/dots'
import { notify } from '../../components/ToastHost/notify'
import { screenshotSuccess } from '../../settings/hotkeys/screenshot'
import { startAppListening } from '../../store/app-store'
import { typeOfRoom } from './input-dots'
import type { Room } from './send-message'

const REFUSALS: Partial<Record<CaptureResult['type'], string>> = {
  cancel: '取消截图',
  noPermission: '无权限截图',
}

/** Hears of the pictures that the user takes of his screen, by button or hotkey. */
export function useScreenshots(room: Room, offer: (file: File, method: number) => void) {
  const take = useEffectEvent(({ type, payload: { buffer, method } }: CaptureResult) => {
    const refusal = REFUSALS[type]
    if (refusal) notify('info', refusal)
    if (refusal || type === 'isCapturing') return
    if (type === 'ok' && buffer) {
      offer(new File([new Uint8Array(buffer)], 'screenshot.png', { type: 'image/png' }), method)
    }
    reportScreenshot(room, '200500J0100O', method)
  })
  useEffect(
    () =>
      startAppListening({
        actionCreator: screenshotSuccess,
        effect: ({ payload }) => take(payload),
      }),
    [],
  )
}

export function reportScreenshot(room: Room, action_code: string, method = 1) {
  dot.click(action_code, { _zpindao_type: typeOfRoom(room), _com_type: String(method) })
}
