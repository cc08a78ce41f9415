import MuiLinearProgress from '@mui/material/LinearProgress'
import { useEffect, useEffectEvent, useState } from 'react'
import { Button } from '../../components/Button/Button'
import { SettingRow } from '../../components/SettingRow/SettingRow'
import { notify } from '../../components/ToastHost/notify'
import { useAppSelector } from '../../store/app-hooks'
import { useSoundSetting } from '../../voice/sound'
import { settingMicTester } from './setting-mic-tester'
import styles from './settings.module.css'

/** Lets the user hear himself on the chosen devices, as long as he sees the window. */
export function MicTest() {
  const [isRunning, setRunning] = useState(false)
  const [level, setLevel] = useState(0)
  const deviceId = useSoundSetting('inputDevice')?.deviceId
  const outputDeviceId = useSoundSetting('outputDevice')?.deviceId

  function stop() {
    setRunning(false)
    settingMicTester.stopTest()
  }

  async function start() {
    setRunning(true)
    const options = { deviceId, outputDeviceId, onSpeakVolumeChanged: setLevel }
    if (await settingMicTester.startTest(options)) return
    setRunning(false)
    notify('error', '无麦克风权限或无麦克风接入')
  }

  const isInSight = useAppSelector(({ common }) => common.titleBar.isWindowActive)
  const stopNow = useEffectEvent(stop)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a test goes on with no other device
  useEffect(() => () => stopNow(), [deviceId, outputDeviceId])
  useEffect(() => {
    if (!isInSight) stopNow()
  }, [isInSight])

  return (
    <SettingRow name="麦克风测试">
      <span className={styles.wide}>
        <MicLevelBar value={isRunning ? level : 0} />
        {navigator.mediaDevices && (
          <Button typeColor={2} onClick={isRunning ? stop : start}>
            {isRunning ? '结束测试' : '开始测试'}
          </Button>
        )}
      </span>
    </SettingRow>
  )
}

const MicLevelBar = ({ value }: { value: number }) => (
  <MuiLinearProgress
    variant="determinate"
    value={value}
    aria-label="麦克风音量"
    className={styles.level}
  />
)
