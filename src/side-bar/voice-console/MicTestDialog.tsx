import { useEffect, useState } from 'react'
import { Dialog } from '../../components/Dialog/Dialog'
import { Icon } from '../../components/Icon/Icon'
import { DeviceRows } from '../../settings/dialog/DeviceRows'
import { useDevices } from '../../settings/dialog/useDevices'
import { useAppDispatch } from '../../store/app-hooks'
import { MicVolumeTester } from '../../voice/microphone-test/mic-volume-tester'
import { useSoundSetting } from '../../voice/sound'
import { voiceChannelControlPanelSlice } from '../../voice/voice-connection'
import styles from './MicTestDialog.module.css'

const { closeTestMicDialog } = voiceChannelControlPanelSlice.actions

/** Lets the user see and hear what his microphone takes, with the devices that he chooses. */
export function MicTestDialog({ open }: { open: boolean }) {
  const dispatch = useAppDispatch()
  return (
    <Dialog
      open={open}
      title="试麦"
      width={516}
      showFooter={false}
      onClose={() => dispatch(closeTestMicDialog())}
    >
      <MicTest />
    </Dialog>
  )
}

const tester = new MicVolumeTester()

function MicTest() {
  const { isLoaded, ...devices } = useDevices()
  const inputId = useSoundSetting('inputDevice')?.deviceId
  const outputId = useSoundSetting('outputDevice')?.deviceId
  const [level, setLevel] = useState(0)
  const [isHeard, setHeard] = useState(true)
  useEffect(() => {
    if (!isLoaded) return
    const options = {
      ...(inputId !== undefined && { deviceId: inputId }),
      ...(outputId !== undefined && { outputDeviceId: outputId }),
      onSpeakVolumeChanged: setLevel,
    }
    tester.startTest(options).then(setHeard)
    return () => tester.stopTest()
  }, [isLoaded, inputId, outputId])

  return (
    <>
      <p className={styles.prompt}>
        {isHeard ? '请对着麦克风讲话，以方便检测' : '无麦克风权限或无麦克风接入'}
      </p>
      <div className={styles.level}>
        <Icon type="mic" size={20} />
        <meter aria-label="麦克风音量" max={100} value={level} />
      </div>
      <DeviceRows {...devices} />
    </>
  )
}
