import type { EventEmitter } from 'node:events'

/**
 * The methods that the stand-in's class has in common with Electron's, as Electron declares them.
 * Listeners are left out: their types name the whole of Electron's classes.
 */
export type Declared<Own, Whole> = {
  [Key in keyof Own & keyof Whole as Whole[Key] extends (...values: never[]) => unknown
    ? Exclude<Key, keyof EventEmitter>
    : never]: Whole[Key]
}
