import Slider from '@mui/material/Slider'
import { read } from '../../channels/channel-api'
import { useLoaded } from '../../channels/useLoaded'
import styles from './fields.module.css'

interface SlowMode {
  value: number | string
  name: string
  /** 1 where the name stands under the slider as well. */
  showName: number
}

interface SlowSpeedModeSliderProps {
  /** As the server counts. */
  sliderValue?: number | string
  disabled?: boolean
  handelSliderValue: (value: number | string, index: number) => void
}

/** How long a member waits between two messages. */
export function SlowSpeedModeSlider(props: SlowSpeedModeSliderProps) {
  const { sliderValue = 0, disabled = false, handelSliderValue } = props
  const [modes = []] = useLoaded(() => read<SlowMode[]>('second/config/getSlowSpeedModeOptionList'))
  const chosen = modes.findIndex(({ value }) => Number(value) === Number(sliderValue))
  return (
    <>
      <div className={styles.modes}>
        <Slider
          aria-label="慢速模式"
          value={Math.max(0, chosen)}
          max={Math.max(0, modes.length - 1)}
          step={null}
          marks={modes.map(({ name, showName }, value) => ({
            value,
            label: showName === 1 ? name : '',
          }))}
          disabled={disabled || modes.length === 0}
          valueLabelDisplay={modes.length > 0 ? 'on' : 'off'}
          valueLabelFormat={(index) => modes[index]?.name}
          getAriaValueText={(index) => modes[index]?.name ?? ''}
          onChange={(_event, index) => {
            const mode = modes[Number(index)]
            if (mode) handelSliderValue(mode.value, Number(index))
          }}
        />
      </div>
      <p className={styles.hint}>普通成员发言频率受设置时间控制</p>
    </>
  )
}
