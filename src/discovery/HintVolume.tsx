import { Icon } from '../components/Icon/Icon'
import { useAppDispatch } from '../store/app-hooks'
import { soundSlice, useSoundSetting } from '../voice/sound'
import styles from './Discover.module.css'

export function HintVolume() {
  const volume = useSoundSetting('volume')
  const dispatch = useAppDispatch()
  return (
    <label className={styles.volume}>
      <Icon type="sound" size={16} />
      <input
        type="range"
        min={0}
        max={100}
        value={volume}
        aria-label="提示音量"
        onChange={(event) => dispatch(soundSlice.actions.setVolume(Number(event.target.value)))}
      />
    </label>
  )
}
