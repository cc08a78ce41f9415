import { application } from './application.ts'
import { dialog } from './dialog.ts'

type Template = Electron.MenuItemConstructorOptions[]

interface Role {
  label: string
  accelerator?: string
  submenu?: Template
  /** What a click does by itself. Without it the item's own click function runs. */
  app?: () => void
  window?: (window: Electron.BrowserWindow) => void
}

function showAbout(): void {
  dialog.showMessageBox({ type: 'info', message: application.name, buttons: ['OK'] })
}

const ROLES: Record<string, Role> = {
  about: { label: 'About', app: showAbout },
  quit: { label: 'Quit', accelerator: 'CommandOrControl+Q', app: () => application.quit() },
  close: { label: 'Close', accelerator: 'CommandOrControl+W', window: (it) => it.close() },
  minimize: { label: 'Minimize', accelerator: 'CommandOrControl+M', window: (it) => it.minimize() },
  togglefullscreen: {
    label: 'Toggle Full Screen',
    accelerator: 'F11',
    window: (it) => it.setFullScreen(!it.isFullScreen()),
  },
  undo: {
    label: 'Undo',
    accelerator: 'CommandOrControl+Z',
    window: (it) => it.webContents.undo(),
  },
  redo: {
    label: 'Redo',
    accelerator: 'Shift+CommandOrControl+Z',
    window: (it) => it.webContents.redo(),
  },
  cut: { label: 'Cut', accelerator: 'CommandOrControl+X', window: (it) => it.webContents.cut() },
  copy: { label: 'Copy', accelerator: 'CommandOrControl+C', window: (it) => it.webContents.copy() },
  paste: {
    label: 'Paste',
    accelerator: 'CommandOrControl+V',
    window: (it) => it.webContents.paste(),
  },
  pasteandmatchstyle: {
    label: 'Paste and Match Style',
    accelerator: 'Shift+CommandOrControl+V',
    window: (it) => it.webContents.pasteAndMatchStyle(),
  },
  delete: { label: 'Delete', window: (it) => it.webContents.delete() },
  selectall: {
    label: 'Select All',
    accelerator: 'CommandOrControl+A',
    window: (it) => it.webContents.selectAll(),
  },
  reload: {
    label: 'Reload',
    accelerator: 'CmdOrCtrl+R',
    window: (it) => it.webContents.reload(),
  },
  forcereload: {
    label: 'Force Reload',
    accelerator: 'Shift+CmdOrCtrl+R',
    window: (it) => it.webContents.reloadIgnoringCache(),
  },
  toggledevtools: {
    label: 'Toggle Developer Tools',
    accelerator: 'Ctrl+Shift+I',
    window: (it) => it.webContents.toggleDevTools(),
  },
  resetzoom: {
    label: 'Actual Size',
    accelerator: 'CommandOrControl+0',
    window: (it) => it.webContents.setZoomLevel(0),
  },
  zoomin: {
    label: 'Zoom In',
    accelerator: 'CommandOrControl+Plus',
    window: (it) => it.webContents.setZoomLevel(it.webContents.getZoomLevel() + 0.5),
  },
  zoomout: {
    label: 'Zoom Out',
    accelerator: 'CommandOrControl+-',
    window: (it) => it.webContents.setZoomLevel(it.webContents.getZoomLevel() - 0.5),
  },
  hide: { label: 'Hide', accelerator: 'Command+H' },
  hideothers: { label: 'Hide Others', accelerator: 'Command+Alt+H' },
  unhide: { label: 'Show All' },
  front: { label: 'Bring All to Front' },
  zoom: { label: 'Zoom' },
  window: { label: 'Window' },
  help: { label: 'Help' },
  filemenu: { label: 'File', submenu: [{ role: 'quit' }] },
  editmenu: {
    label: 'Edit',
    submenu: [
      { role: 'undo' },
      { role: 'redo' },
      { type: 'separator' },
      { role: 'cut' },
      { role: 'copy' },
      { role: 'paste' },
      { role: 'delete' },
      { type: 'separator' },
      { role: 'selectAll' },
    ],
  },
  viewmenu: {
    label: 'View',
    submenu: [
      { role: 'reload' },
      { role: 'forceReload' },
      { role: 'toggleDevTools' },
      { type: 'separator' },
      { role: 'resetZoom' },
      { role: 'zoomIn' },
      { role: 'zoomOut' },
      { type: 'separator' },
      { role: 'togglefullscreen' },
    ],
  },
  windowmenu: {
    label: 'Window',
    submenu: [{ role: 'minimize' }, { role: 'zoom' }, { role: 'close' }],
  },
}

/** Roles are written in any case: "selectAll" and "selectall" are one. */
export function findRole(name: string | undefined): Role | undefined {
  const key = name?.toLowerCase() ?? ''
  return Object.hasOwn(ROLES, key) ? ROLES[key] : undefined
}

/** Whether the role had something to do, which keeps the item's own click function from running. */
export function runRole(role: Role | undefined, window: Electron.BrowserWindow | null): boolean {
  if (role?.app) role.app()
  else if (role?.window && window) role.window(window)
  else return false
  return true
}
