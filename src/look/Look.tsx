import GlobalStyles from '@mui/material/GlobalStyles'
import { StyledEngineProvider, ThemeProvider } from '@mui/material/styles'
import type { ReactNode } from 'react'
import './controls.css'
import { theme } from './theme'

/** Stands around everything that a React root draws: without it, the controls of @mui/material have
 * their own look. */
export function Look({ children }: { children: ReactNode }) {
  return (
    <StyledEngineProvider enableCssLayer>
      {/* Ahead of all other styles, so that it decides which layer wins: the last one. */}
      <GlobalStyles styles="@layer base, mui, controls;" />
      <ThemeProvider theme={theme}>{children}</ThemeProvider>
    </StyledEngineProvider>
  )
}
