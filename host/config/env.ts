import { mergeConfiguration } from '#common/config/merge'
import { systemName } from './system'
import { thisStart } from './this-start'

const layers = { system: systemName, localPlatform: thisStart.localPlatform }

export const env = mergeConfiguration({ ...layers, processEnvironment: process.env })

/**
 * The same table for a window, which must not learn the host's process environment. It travels in a
 * command line, where other programs can read it.
 */
export const configForPages = () => ({ ...mergeConfiguration(layers), VOICE_SCHEDULE_SECRET: '' })
