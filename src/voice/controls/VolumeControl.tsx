import type { ReactElement, ReactNode } from 'react'
import { HoverPopup } from '../../components/HoverPopup'
import { Icon, type IconType } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { PlaceType } from '../voice-settings'
import styles from './controls.module.css'

interface VolumeControlProps {
  label: string
  /** A symbol, or anything as small. */
  icon: IconType | ReactElement
  state?: 'speaking' | 'off' | 'forbidden' | undefined
  place: PlaceType
  onClick: () => void
  /** Shown above while the pointer is there. */
  volume: ReactNode
}

const HIDE_AFTER = 200

/** A switch, and its volume for whoever rests on it. */
export function VolumeControl({ label, icon, state, place, onClick, volume }: VolumeControlProps) {
  return (
    <HoverPopup
      className={styles.control}
      data-place={place === PlaceType.卡片 ? 'card' : 'console'}
      hideAfter={HIDE_AFTER}
      popup={() => volume && <div className={styles.popup}>{volume}</div>}
    >
      <IconButton
        label={label}
        aria-pressed={state !== 'off' && state !== 'forbidden'}
        data-hint={state === 'forbidden' ? label : undefined}
        data-state={state}
        className={styles.switch ?? ''}
        // Whoever writes in any field would press it again with his next space.
        onMouseDown={(event) => event.preventDefault()}
        onClick={onClick}
      >
        {typeof icon === 'string' ? <Icon type={icon} size={18} /> : icon}
      </IconButton>
    </HoverPopup>
  )
}
