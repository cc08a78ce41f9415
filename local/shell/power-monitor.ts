import { EventEmitter } from 'node:events'

/** Chromium tells nothing of the machine's power: the events are those that a test emits. */
export const powerMonitor: NodeJS.EventEmitter = new EventEmitter()
