import type { PICTURES } from './pictures'
import type { SYMBOLS } from './symbols'

export type IconType = keyof typeof SYMBOLS | keyof typeof PICTURES

interface IconProps {
  type: IconType
  /** In pixels. */
  size?: number | string
  className?: string
}

/**
 * A symbol of the sprite in the colour of the text around it. It is decoration: what can be clicked
 * is an IconButton around it, which has a name and can be reached by keyboard.
 */
export function Icon({ type, size = 20, className }: IconProps) {
  return (
    <svg width={size} height={size} className={className} aria-hidden="true">
      <use href={`#${type}`} />
    </svg>
  )
}
