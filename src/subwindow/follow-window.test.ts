/*
 * Takes followWindow through start, show, hide and stop against a stubbed host, and checks the
 * store after each. The stub files listeners by channel, so the test plays the host by calling
 * them itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { IPC_BASE_WINDOW } from '#common/ipc/window'
import { followWindow } from './follow-window'
import { subWindowStore } from './subWindowStore'

const host = new Map<string, (event: object, payload?: unknown) => void>()
let listeningWhenReady: string[] = []

beforeEach(() => {
  vi.stubGlobal('bridgeInfo', {
    getInitialParams: () => ({ initialParams: { nickname: 'from the start' } }),
  })
  vi.stubGlobal('hostChannel', {
    on(channel: string, listener: () => void) {
      host.set(channel, listener)
      return () => host.delete(channel)
    },
    // Notes which channels have a listener at the moment of the ready notice, so the order of the
    // calls can be checked.
    send() {
      listeningWhenReady = [...host.keys()]
    },
  })
})
afterEach(() => vi.unstubAllGlobals())

test('the store follows the window from its start through hide and show', () => {
  const stop = followWindow()
  const { OnShown, OnCloseOrHide } = IPC_BASE_WINDOW
  expect(listeningWhenReady).toEqual([OnShown, OnCloseOrHide])
  // init leaves isClosed alone, so it keeps its first value, true, until a show.
  expect(subWindowStore.getState()).toMatchObject({
    initialParams: { nickname: 'from the start' },
    isInitial: true,
    isVisible: true,
    isClosed: true,
  })

  host.get(OnShown)?.({}, { nickname: 'from the show' })
  expect(subWindowStore.getState()).toMatchObject({
    initialParams: { nickname: 'from the show' },
    isVisible: true,
    isOpenedOrInFrontend: true,
    isClosed: false,
  })

  // Without a payload the listener takes isClosed as false: a hide, not a close.
  host.get(OnCloseOrHide)?.({})
  expect(subWindowStore.getState()).toMatchObject({
    isVisible: false,
    isOpenedOrInFrontend: false,
    isClosed: false,
  })

  stop()
  expect(host.size).toBe(0)
  expect(subWindowStore.getState()).toMatchObject({ initialParams: {}, isInitial: false })
})
