import { useState } from 'react'
import { useUserVolume } from '../user-volumes'
import { CustomSlider } from './CustomSlider'
import styles from './controls.module.css'

interface UserVolumeProps {
  uid: number | string | undefined
  onUse: () => void
}

/** How loud the user hears somebody else, whom that one doesn't learn. */
export function UserVolume({ uid, onUse }: UserVolumeProps) {
  const [stored, store] = useUserVolume(uid)
  const [moved, setMoved] = useState<number>()
  return (
    <div className={styles.person}>
      用户音量
      <CustomSlider
        label="用户音量"
        isLevel
        value={moved ?? stored}
        onChange={setMoved}
        onChangeComplete={() => {
          if (moved !== undefined) store(moved)
          setMoved(undefined)
          onUse()
        }}
      />
    </div>
  )
}
