import type { ComponentType } from 'react'

type AppLoader = () => Promise<{ default: ComponentType }>

/** What each window shows, by the window's name. */
const SUB_WINDOW_APPS = {
  createChannel: () => import('../management/create-channel/CreateChannelApp'),
  loginBox: () => import('../signin/window/LoginDialogApp'),
  'image-cropper': () => import('../subwindow/ImageCropper/ImageCropperApp'),
  messageBox: () => import('../subwindow/MessageBox/MessageBoxApp'),
  NotFound: () => import('../subwindow/NotFoundPage'),
} satisfies Record<string, AppLoader>

const hasApp = (name: string): name is keyof typeof SUB_WINDOW_APPS =>
  Object.hasOwn(SUB_WINDOW_APPS, name)

export async function loadSubWindowApp(): Promise<ComponentType> {
  const { name } = await bridgeInfo.whenBridgeReady()
  const app = await SUB_WINDOW_APPS[hasApp(name) ? name : 'NotFound']()
  return app.default
}
