/** What chat text is split by. */
export const COMMON_REGEX = {
  /** Names of character references, also without their semicolon. */
  html: /&(?:ensp|emsp|nbsp|lt|gt|amp|quot|copy|reg|times|divide);?/g,
  /** Counts as an emoji only where the emoji sets have the name. */
  emoji: /\[.+?\]/gi,
  /** To be compiled with the flags "gi". The user's configuration may hold another one. */
  link: 'https?://[-A-Za-z0-9+&@#/%?=~_|!:,.;]+[-A-Za-z0-9+&@#/%=~_|]',
} as const
