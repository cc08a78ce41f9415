import GlobalStyles from '@mui/material/GlobalStyles'
import { StyledEngineProvider, ThemeProvider } from '@mui/material/styles'
import { createContext, type ReactNode, use } from 'react'
import './controls.css'
import { theme } from './theme'

const IsInside = createContext(false)

/**
 * Stands around whatever is drawn with @mui/material, or it has a look of its own. The kit's
 * components bring theirs. It is not at the root of the pages because they start faster without that
 * library; one Look inside another costs nothing.
 */
export function Look({ children }: { children: ReactNode }) {
  if (use(IsInside)) return children
  return (
    <IsInside value={true}>
      <StyledEngineProvider enableCssLayer>
        {/* Ahead of all other styles, so that it decides which layer wins: the last one. */}
        <GlobalStyles styles="@layer base, mui, controls;" />
        <ThemeProvider theme={theme}>{children}</ThemeProvider>
      </StyledEngineProvider>
    </IsInside>
  )
}
