import { app, type Event } from 'electron'

/** Holds a quit back until the task is through, and asks for it again. */
export async function holdQuit(quit: Event, task: () => Promise<void>) {
  quit.preventDefault()
  await task()
  // A quit that is asked for within this event would be taken for the one that is held back.
  setImmediate(() => app.quit())
}

/** What must be through before the windows close. */
export const lastTasks = new Set<() => Promise<void>>()
