import { cloneElement, type HTMLAttributes, type ReactElement } from 'react'
import { memberClicks } from './member-clicks'

interface UserRightMenuContainerProps {
  uHashID: string
  offSet?: { left?: number; top?: number }
  children: ReactElement<HTMLAttributes<HTMLElement>>
}

/** A right click on its child opens the menu of the member. */
export function UserRightMenuContainer({ uHashID, offSet, children }: UserRightMenuContainerProps) {
  const { onContextMenu } = memberClicks(uHashID, offSet)
  return cloneElement(children, { onContextMenu })
}
