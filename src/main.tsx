import './look/tokens.css'
import './look/base.css'
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { addIconSprite } from './components/Icon/icon-sprite'
import { App } from './start/App'
import { keepDoubleClicks } from './start/double-clicks'
import { keepMovedClicks } from './start/moved-clicks'
import { startPage } from './start/start-page'
import { admitWorkers } from './start/trusted-workers'

const root = document.getElementById('root')
if (!root) throw new Error('The page has no root element')
admitWorkers()
const store = startPage()
addIconSprite()
keepDoubleClicks()
keepMovedClicks()
createRoot(root).render(
  <StrictMode>
    <App store={store} />
  </StrictMode>,
)
