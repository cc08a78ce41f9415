import { isEqual } from 'es-toolkit'
import type { MouseEvent } from 'react'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { useAppSelector } from '../../store/app-hooks'
import { actionDots } from './action-dots'
import type { ActionTarget } from './action-target'
import styles from './MessageActions.module.css'
import { offeredActions } from './message-actions'
import { showMoreOperationPanel } from './more-operations'
import { standingTo } from './standing'

/** What is done most often with a message, over its row. */
export function OperationPanel({ target }: { target: ActionTarget }) {
  const standing = useAppSelector((state) => standingTo(target, state), isEqual)
  const actions = offeredActions('bar', standing, target.message)
  const hasMore = offeredActions('more', standing, target.message).length > 0
  if (actions.length === 0) return null

  const showMore = ({ currentTarget }: MouseEvent) => {
    const bar = currentTarget.parentElement?.getBoundingClientRect()
    if (bar)
      showMoreOperationPanel('more', target, { x: bar.right - 78, y: bar.top, height: bar.height })
  }
  return (
    <div className={styles.place}>
      <div className={styles.bar} role="toolbar" aria-label="消息操作">
        {actions.map(({ key, label, icon, code, run }) => (
          <IconButton
            key={key}
            label={label}
            onClick={() => {
              actionDots.click(target, code)
              run(target)
            }}
          >
            {icon && <Icon type={icon} size={18} />}
          </IconButton>
        ))}
        {hasMore && (
          <IconButton label="更多" aria-haspopup="menu" onClick={showMore}>
            <Icon type="more" size={18} />
          </IconButton>
        )}
      </div>
    </div>
  )
}
