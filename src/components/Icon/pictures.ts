const GROUND = '<circle cx="68" cy="68" r="52" stroke="none" fill="currentColor" opacity=".08"/>'
const BUTTON = '<circle cx="68" cy="68" r="34" stroke="none" fill="var(--overlay-backdrop)"/>'

/** Shown large, and so drawn on a grid of 136 in lines of 2.5. */
export const PICTURES = {
  empty: `${GROUND}<path d="M34 72 45 47h46l11 25v17a7 7 0 0 1-7 7H41a7 7 0 0 1-7-7ZM34 72h19c0 7 6 12 15 12s15-5 15-12h19M68 26v9M48 29l4 7M88 29l-4 7"/>`,
  'empty-copy': `${GROUND}<rect x="38" y="42" width="46" height="56" rx="7"/><path d="M54 42v-5a7 7 0 0 1 7-7h32a7 7 0 0 1 7 7v42a7 7 0 0 1-7 7h-9M49 58h24M49 70h24M49 82h12"/>`,
  'top-empty': `${GROUND}<path transform="rotate(24 68 68)" d="M53 32h30l-3 26 14 14v10H42V72l14-14ZM68 82v24"/>`,
  'emoji-default': `${GROUND}<circle cx="68" cy="68" r="32"/><path d="M54 76c3 6 8 9 14 9s11-3 14-9"/><path d="M57 60v2M79 60v2" stroke-width="5"/><path d="M106 26v12M100 32h12M27 98v8M23 102h8"/>`,
  'image-left': `${BUTTON}<path d="M74 50 56 68l18 18" stroke-width="4"/>`,
  'image-right': `${BUTTON}<path d="m62 50 18 18-18 18" stroke-width="4"/>`,
} as const
