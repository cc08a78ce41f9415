import { useEffect } from 'react'
import { useAppDispatch } from '../store/app-hooks'
import { getUnixTimestamp } from '../text/times'
import { useSoundSetting } from '../voice/sound'
import { useVoiceChannelControl } from '../voice/voice-connection'
import { INPUT_TYPE } from '../voice/voice-settings'
import { titleBarSlice } from '../window/title-bar'

const SHOWN_AT = 'showHotKeyTips'

/** Tells once a day that other programs may keep the key to speak for themselves. */
export function useHotKeyTip(): void {
  const dispatch = useAppDispatch()
  const isConnected = useVoiceChannelControl('connectStatus') === 'connected'
  const isByKey = useSoundSetting('type') === INPUT_TYPE.按键说话
  useEffect(() => {
    if (!isConnected || !isByKey) return
    const tell = async () => {
      if (await api.isAdmin()) return
      const today = new Date().setHours(0, 0, 0, 0) / 1000
      if (Number(localStorage.getItem(SHOWN_AT)) >= today) return
      dispatch(titleBarSlice.actions.updateHotKeyTipsShow(true))
      localStorage.setItem(SHOWN_AT, String(getUnixTimestamp()))
    }
    tell().catch(() => {})
  }, [dispatch, isConnected, isByKey])
}
