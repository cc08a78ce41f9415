import { app } from 'electron'
import { version } from '../../package.json'
import { env } from './env'

export const pkg = { version }

export const getVersion = () => pkg.version

/** Development runs have an id of their own, so that the system keeps their notices apart. */
export const getAppId = () => (app.isPackaged ? env.APP_ID : `${env.APP_ID}.test`)
