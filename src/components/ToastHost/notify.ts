import { toast } from 'react-toastify/unstyled'

/** Says it once, however often it happens while that can still be read. */
export const notify = (kind: 'info' | 'success' | 'warning' | 'error', text: string) =>
  toast[kind](text, { toastId: text })
