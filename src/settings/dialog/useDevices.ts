import { useEffect, useState } from 'react'
import { defaultLogger } from '../../log/page-log'
import { LatestLoad } from '../../services/latest-load'
import { getStore } from '../../store/app-store'
import { soundSlice } from '../../voice/sound'
import { ZVRTC } from '../../voice/zv-rtc'
import { chooseDevice, type DeviceLists, listDevices } from './devices'

const { updateCurrentInputDevice, updateCurrentOutputDevice } = soundSlice.actions

/** Microphones and speakers, as they come and go, and whether they have been looked for. */
export function useDevices(): DeviceLists & { isLoaded: boolean } {
  const [lists, setLists] = useState<DeviceLists>({ inputs: [], outputs: [] })
  const [isLoaded, setLoaded] = useState(!navigator.mediaDevices)
  useEffect(() => {
    if (!navigator.mediaDevices) return
    const loads = new LatestLoad()
    const load = async () => {
      const isWanted = loads.start()
      try {
        const devices = await ZVRTC.getDevice()
        if (!isWanted()) return
        // The store holds plain records.
        const lists = listDevices(devices.map((device) => device.toJSON()))
        setLists(lists)
        keepChosen(lists)
      } catch (error) {
        defaultLogger.warn('The devices could not be listed', error)
      }
      if (isWanted()) setLoaded(true)
    }
    load()
    navigator.mediaDevices.addEventListener('devicechange', load)
    return () => {
      loads.end()
      navigator.mediaDevices.removeEventListener('devicechange', load)
    }
  }, [])
  return { ...lists, isLoaded }
}

function keepChosen({ inputs, outputs }: DeviceLists) {
  const { dispatch, getState } = getStore()
  const { inputDevice, outputDevice } = getState().common.sound
  const input = chooseDevice(inputs, inputDevice)
  dispatch(updateCurrentInputDevice(input))
  ZVRTC.setInputDevice(input?.deviceId === inputDevice?.deviceId ? input?.deviceId : undefined)
  const output = chooseDevice(outputs, outputDevice)
  dispatch(updateCurrentOutputDevice(output))
  ZVRTC.setOutputDevice(output?.deviceId === outputDevice?.deviceId ? output?.deviceId : undefined)
}
