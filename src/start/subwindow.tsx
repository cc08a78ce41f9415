import '../look/tokens.css'
import '../look/base.css'
import '../subwindow/window.css'
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { MemoryRouter } from 'react-router'
import { ErrorBoundary } from '../components/ErrorBoundary'
import { addIconSprite } from '../components/Icon/icon-sprite'
import { ToastHost } from '../components/ToastHost/ToastHost'
import { TooltipHost } from '../components/Tooltip/TooltipHost'
import { FailedApp } from '../subwindow/FailedApp'
import { SubWindowContainer } from '../subwindow/SubWindowContainer'
import { loadSubWindowApp } from './sub-window-apps'

// Awaited here, not by a Suspense boundary: React holds content back for 300 ms after a fallback.
const SubWindowApp = await loadSubWindowApp()

const root = document.getElementById('root')
if (!root) throw new Error('The page has no root element')
addIconSprite()
createRoot(root).render(
  <StrictMode>
    <SubWindowContainer>
      <ErrorBoundary fallback={<FailedApp />}>
        <MemoryRouter>
          <SubWindowApp />
        </MemoryRouter>
      </ErrorBoundary>
      <ToastHost />
      <TooltipHost />
    </SubWindowContainer>
  </StrictMode>,
)
