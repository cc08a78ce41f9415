import { createTheme } from '@mui/material/styles'

/**
 * Gives the controls of @mui/material the colours and type of tokens.css. What a control looks like
 * beyond that stands in controls.css.
 */
export const theme = createTheme({
  cssVariables: { nativeColor: true },
  palette: {
    mode: 'dark',
    primary: {
      main: 'var(--fill-accent)',
      light: 'var(--text-link)',
      dark: 'var(--fill-accent-pressed)',
      contrastText: 'var(--text-on-fill)',
    },
    error: {
      main: 'var(--text-danger)',
      light: 'var(--text-danger)',
      dark: 'var(--fill-danger)',
      contrastText: 'var(--text-on-fill)',
    },
    text: {
      primary: 'var(--text-primary)',
      secondary: 'var(--text-secondary)',
      disabled: 'var(--text-faint)',
    },
    background: { default: 'var(--background-content)', paper: 'var(--background-dialog)' },
    divider: 'var(--line)',
    action: {
      active: 'var(--text-secondary)',
      hover: 'var(--overlay-hover)',
      selected: 'var(--overlay-selected)',
      disabled: 'var(--text-faint)',
    },
  },
  typography: {
    fontFamily: 'var(--font-text)',
    body1: { fontSize: 'var(--text-size-body)', lineHeight: 'var(--line-height-body)' },
    body2: { fontSize: 'var(--text-size-dense)', lineHeight: 'var(--line-height-dense)' },
  },
  shape: { borderRadius: 'var(--radius-control)' },
  motion: { reducedMotion: 'system' },
  components: { MuiButtonBase: { defaultProps: { disableRipple: true } } },
})
