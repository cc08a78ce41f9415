/**
 * Draws a shield with a check mark on a round ground, its right half in a darker accent laid over
 * the whole shape. The colours come from CSS variables, and screen readers skip it.
 */
export function ShieldPicture() {
  return (
    <svg viewBox="0 0 160 160" width="160" height="160" fill="none" aria-hidden="true">
      <circle cx="80" cy="80" r="76" fill="var(--overlay-selected)" />
      <path
        d="M80 30c13 9 27 13 42 14v30c0 27-16 46-42 56-26-10-42-29-42-56V44c15-1 29-5 42-14Z"
        fill="var(--fill-accent)"
      />
      <path d="M80 30c13 9 27 13 42 14v30c0 27-16 46-42 56V30Z" fill="var(--fill-accent-pressed)" />
      <path
        d="m62 80 13 13 24-27"
        stroke="var(--text-on-fill)"
        strokeWidth="8"
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </svg>
  )
}
