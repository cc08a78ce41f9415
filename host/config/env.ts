import { mergeConfiguration } from '#common/config/merge'
import { systemName } from './system'
import { thisStart } from './this-start'

const layers = { system: systemName, localPlatform: thisStart.localPlatform }

export const env = mergeConfiguration({ ...layers, processEnvironment: process.env })

/** The same table for a window, which must not learn the host's process environment. */
export const configForPages = () => mergeConfiguration(layers)
