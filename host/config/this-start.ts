/*
 * Reads this process's start settings once, at the first import.
 */
import { app } from 'electron'
import { readStartSettings } from './start-settings'

export const thisStart = readStartSettings(process.argv, app.isPackaged)
