import './look/tokens.css'
import './look/base.css'
import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { addIconSprite } from './components/Icon/icon-sprite'
import { MainLayout } from './layouts/MainLayout'

const root = document.getElementById('root')
if (!root) throw new Error('The page has no root element')
addIconSprite()
createRoot(root).render(
  <StrictMode>
    <MainLayout />
  </StrictMode>,
)
