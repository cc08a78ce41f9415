/** Drawn on a grid of 24 with 3 left free around, in lines of 1.75 with round ends. */
export const SYMBOLS = {
  'arrow-down': '<path d="m6 9 6 6 6-6"/>',
  checkbox: '<rect x="3.5" y="3.5" width="17" height="17" rx="4"/>',
  'checkbox-checked':
    '<rect x="3.5" y="3.5" width="17" height="17" rx="4" fill="currentColor"/><path d="m7.5 12.3 3.1 3.1 6-6.4" stroke="#fff" stroke-width="2"/>',
  'checkbox-disabled':
    '<rect x="3.5" y="3.5" width="17" height="17" rx="4" fill="currentColor" fill-opacity=".25" stroke-opacity=".5"/><path d="m7.5 12.3 3.1 3.1 6-6.4" stroke-width="2"/>',
  'checkbox-disabled0':
    '<rect x="3.5" y="3.5" width="17" height="17" rx="4" fill="currentColor" fill-opacity=".25" stroke-opacity=".5"/>',
  close: '<path d="m6 6 12 12M18 6 6 18"/>',
  loading: '<path d="M12 3.5a8.5 8.5 0 1 1-8.5 8.5"/>',
  'password-invisible':
    '<path d="M3.5 9.5c2 2.8 5 4.5 8.500 4.500s6.500-1.700 8.500-4.500M12 14v3.500M6.800 12.700 5 15.700M17.200 12.700l1.800 3"/>',
  'password-visible':
    '<path d="M2.500 12C4.500 8.300 8 6 12 6s7.500 2.300 9.500 6c-2 3.700-5.500 6-9.500 6s-7.500-2.300-9.500-6Z"/><circle cx="12" cy="12" r="3"/>',
} as const satisfies Record<string, string>

export type IconType = keyof typeof SYMBOLS
