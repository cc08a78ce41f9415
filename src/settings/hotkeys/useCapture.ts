import { type RefObject, useEffect, useEffectEvent, useRef } from 'react'
import { useAppSelector } from '../../store/app-hooks'
import type { CapturedEvent } from './captured'

const OPENING_BUTTON = ['鼠标 左键']
const OPENING_KEYS = ['ENTER', 'NUMPADENTER', 'SPACE']

interface Capture {
  isCapturing: boolean
  field: RefObject<HTMLElement | null>
  onEvent: (event: CapturedEvent) => void
  onEnd: () => void
}

/**
 * Hears every key and button of the system while a hotkey is recorded. It ends with a click beside the
 * field, and with the window's sight: keys that are typed elsewhere are none of its business. Gives
 * what has to know how the recording was begun.
 */
export function useCapture({ isCapturing, field, onEvent, onEnd }: Capture) {
  /** The hook still reports what began the recording, some milliseconds after the page has heard it. */
  const opening = useRef<readonly string[]>([])
  const take = useEffectEvent((event: CapturedEvent) => {
    if (!opening.current.includes(event.code)) onEvent(event)
  })
  const end = useEffectEvent(onEnd)

  useEffect(() => {
    if (!isCapturing) return
    const { hotkeyProxy } = api
    const presses = new Map<string, CapturedEvent>()
    const listener = (event: CapturedEvent) => {
      const { code } = event
      const press = presses.get(code) ?? event
      // A key that is held repeats its press.
      if (event.keyOrMouseType === 'pressed') return void presses.set(code, press)
      presses.delete(code)
      // A modifier may come up before its key.
      const { altKey, ctrlKey, metaKey, shiftKey } = press
      take({ ...event, altKey, ctrlKey, metaKey, shiftKey })
    }
    hotkeyProxy.toggleMode(true)
    hotkeyProxy.on('onKeyboardOrMousePressed', listener)
    const ended = new AbortController()
    const options = { capture: true, signal: ended.signal }
    // The keys mean the field, whatever they would do in the page.
    const hold = (event: KeyboardEvent) => {
      event.preventDefault()
      event.stopPropagation()
      if (event.type === 'keydown' && !event.repeat) opening.current = []
    }
    addEventListener('keydown', hold, options)
    addEventListener('keyup', hold, options)
    addEventListener(
      'pointerdown',
      ({ target }) => {
        opening.current = []
        if (!field.current?.contains(target as Node)) end()
      },
      options,
    )
    return () => {
      ended.abort()
      hotkeyProxy.off('onKeyboardOrMousePressed', listener)
      hotkeyProxy.toggleMode(false)
    }
  }, [isCapturing, field])

  const isInSight = useAppSelector(({ common }) => common.titleBar.isWindowActive)
  useEffect(() => {
    if (!isInSight) end()
  }, [isInSight])

  return (isByPointer: boolean) => {
    opening.current = isByPointer ? OPENING_BUTTON : OPENING_KEYS
  }
}
