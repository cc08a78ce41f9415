import MenuItem from '@mui/material/MenuItem'
import { Select } from '../../components/Select/Select'
import { SettingRow } from '../../components/SettingRow/SettingRow'
import { useAppDispatch } from '../../store/app-hooks'
import { type MediaDevice, soundSlice, useSoundSetting } from '../../voice/sound'
import { ZVRTC } from '../../voice/zv-rtc'
import type { DeviceLists } from './devices'
import styles from './settings.module.css'

const { updateCurrentInputDevice, updateCurrentOutputDevice } = soundSlice.actions

/** The microphone and the speaker that the user talks with. */
export function DeviceRows({ inputs, outputs }: DeviceLists) {
  const dispatch = useAppDispatch()
  const { inputDevice, outputDevice } = useSoundSetting()

  function chooseInput(device: MediaDevice) {
    dispatch(updateCurrentInputDevice(device))
    ZVRTC.setInputDevice(device.deviceId)
  }
  function chooseOutput(device: MediaDevice) {
    dispatch(updateCurrentOutputDevice(device))
    ZVRTC.setOutputDevice(device.deviceId)
  }
  return (
    <>
      <DeviceRow name="输入设备" devices={inputs} chosen={inputDevice} onChoose={chooseInput} />
      <DeviceRow name="输出设备" devices={outputs} chosen={outputDevice} onChoose={chooseOutput} />
    </>
  )
}

interface DeviceRowProps {
  name: string
  devices: MediaDevice[]
  chosen?: MediaDevice
  onChoose: (device: MediaDevice) => void
}

function DeviceRow({ name, devices, chosen, onChoose }: DeviceRowProps) {
  const isListed = devices.some(({ deviceId }) => deviceId === chosen?.deviceId)
  return (
    <SettingRow name={name}>
      <Select<string>
        className={styles.device}
        value={isListed ? chosen?.deviceId : ''}
        slotProps={{ input: { 'aria-label': name } }}
        onChange={(id) => {
          const device = devices.find(({ deviceId }) => deviceId === id)
          if (device) onChoose(device)
        }}
      >
        {devices.map(({ deviceId, label }) => (
          <MenuItem key={deviceId} value={deviceId}>
            {label || name}
          </MenuItem>
        ))}
      </Select>
    </SettingRow>
  )
}
