import { memo } from 'react'
import { Icon } from '../../components/Icon/Icon'
import styles from './SubChannelGroupHeader.module.css'

interface SubChannelGroupHeaderProps {
  id: number
  name: string
  isFolded: boolean
  tabIndex: 0 | -1
  onToggle: (id: number) => void
}

export const SubChannelGroupHeader = memo(function SubChannelGroupHeader({
  id,
  name,
  isFolded,
  tabIndex,
  onToggle,
}: SubChannelGroupHeaderProps) {
  return (
    <button
      type="button"
      data-main
      data-role="group"
      data-groupid={id}
      tabIndex={tabIndex}
      data-hint={name}
      aria-expanded={!isFolded}
      className={styles.header}
      onClick={() => onToggle(id)}
    >
      <Icon type={isFolded ? 'arrow-right' : 'arrow-down'} size={12} />
      <span>{name}</span>
    </button>
  )
})
