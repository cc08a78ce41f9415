/** A phone that waits for a tap. */
export function PhonePicture() {
  return (
    <svg viewBox="0 0 64 64" width="64" height="64" fill="none" aria-hidden="true">
      <g stroke="currentColor" strokeWidth="2.5" strokeLinecap="round" strokeLinejoin="round">
        <rect x="18" y="6" width="28" height="52" rx="6" />
        <path d="M28 51h8" />
        <path d="m25.5 28.5 5 5 9-10" />
      </g>
    </svg>
  )
}
