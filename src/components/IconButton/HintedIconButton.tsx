import type { ComponentProps } from 'react'
import { Tooltip } from '../Tooltip/Tooltip'
import { IconButton } from './IconButton'

interface HintedIconButtonProps extends ComponentProps<typeof IconButton> {
  placement?: ComponentProps<typeof Tooltip>['placement']
}

/** Its label is shown in the application's own look. */
export const HintedIconButton = ({ placement = 'bottom', ...button }: HintedIconButtonProps) => (
  <Tooltip title={button.label} placement={placement}>
    <IconButton {...button} title={undefined} />
  </Tooltip>
)
