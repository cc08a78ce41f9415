import { accessSync, constants, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { app } from 'electron'

export const getUserDataDir = () => app.getPath('userData')

/** A folder of the user's data, made when it is missing. */
export function dataFolder(...names: string[]): string {
  const folder = join(getUserDataDir(), ...names)
  mkdirSync(folder, { recursive: true })
  return folder
}

/** Fails where nothing could be kept. */
export const checkUserData = () => accessSync(dataFolder(), constants.W_OK)

export const LOG_FOLDER = 'BizLog'
export const getBizLogBaseDataPath = () => dataFolder(LOG_FOLDER)
