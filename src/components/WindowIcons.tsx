import type { ReactNode } from 'react'

export const MinimiseIcon = () => <Glyph>{<path d="M1 6.5h10" />}</Glyph>
export const MaximiseIcon = () => (
  <Glyph>{<rect x="1.5" y="1.5" width="9" height="9" rx="1" />}</Glyph>
)
export const RestoreIcon = () => (
  <Glyph>
    <rect x="1.5" y="3.5" width="7" height="7" rx="1" />
    <path d="M3.5 3.5v-1a1 1 0 0 1 1-1h5a1 1 0 0 1 1 1v5a1 1 0 0 1-1 1h-1" />
  </Glyph>
)
export const CloseIcon = () => <Glyph>{<path d="m1.5 1.5 9 9m0-9-9 9" />}</Glyph>

/** Lines of one pixel lie on half pixels, so that they stay sharp. */
function Glyph({ children }: { children: ReactNode }) {
  return (
    <svg width="12" height="12" fill="none" stroke="currentColor" aria-hidden="true">
      {children}
    </svg>
  )
}
