import { Icon } from '../../components/Icon/Icon'
import styles from './SubChannelGroupHeader.module.css'

interface SubChannelGroupHeaderProps {
  id: number
  name: string
  isFolded: boolean
  tabIndex: 0 | -1
  onToggle: () => void
}

export function SubChannelGroupHeader(props: SubChannelGroupHeaderProps) {
  const { id, name, isFolded, tabIndex, onToggle } = props
  return (
    <button
      type="button"
      data-main
      data-role="group"
      data-groupid={id}
      tabIndex={tabIndex}
      title={name}
      aria-expanded={!isFolded}
      className={styles.header}
      onClick={onToggle}
    >
      <Icon type={isFolded ? 'arrow-right' : 'arrow-down'} size={12} />
      <span>{name}</span>
    </button>
  )
}
