/*
 * Asks the host to close the window on Escape.
 */
import { useOnEscape } from '../components/useOnEscape'

export const useCloseOnEscape = (mayClose = true) => useOnEscape(() => api.closeWindow(), mayClose)
