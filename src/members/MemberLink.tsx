import type { MouseEvent, ReactNode } from 'react'
import styles from './MemberLink.module.css'
import { memberClicks } from './member-clicks'

export interface MemberLinkProps {
  /** Without one it is just the name or picture. */
  hashUid: string | undefined
  className?: string | undefined
  /** For a picture beside the name, which is enough for the keyboard. */
  tabIndex?: -1
  onClick?: () => void
  children: ReactNode
}

/** A name or picture of a member: a click opens his card, a right click his menu. */
export function MemberLink({ hashUid, className = '', onClick, ...rest }: MemberLinkProps) {
  if (!hashUid) return <span className={className}>{rest.children}</span>
  const clicks = memberClicks(hashUid)
  const open = (event: MouseEvent) => {
    event.stopPropagation()
    onClick?.()
    clicks.onClick(event)
  }
  return (
    <button
      type="button"
      {...rest}
      className={`${styles.link} ${className}`}
      onClick={open}
      onContextMenu={clicks.onContextMenu}
    />
  )
}
