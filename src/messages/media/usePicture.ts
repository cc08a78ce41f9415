import { useEffect, useRef, useState } from 'react'
import { getLocalPicture, releaseLocal } from './local-copies'
import { toPngAddress } from './picture-address'
import type { Size } from './picture-size'

type Stage = 'first' | 'retried' | 'broken'

/** Of this computer, until it has been uploaded. */
export const isLocal = (address: string) => address.startsWith('blob:')

/** These come as what they are; another format of them is no better. */
const isFinal = (address: string) => /\.(?:png|jpeg|gif|webp|svg)$/.test(address)

/**
 * What to show of a picture, if there is anything yet. An own one changes from the local file to the server's copy once that is
 * loaded; a broken one is asked for in another format, and again when the network is back.
 */
export function usePicture(address: string) {
  const [shown, setShown] = useState(isLocal(address) ? '' : address)
  const [localSize, setLocalSize] = useState<Size>()
  const [stage, setStage] = useState<Stage>('first')
  const wanted = useRef('')
  useEffect(() => {
    const before = wanted.current
    if (before === address) return
    wanted.current = address
    const show = (source: string) => {
      if (wanted.current !== address) return
      setShown(source)
      setStage('first')
    }
    if (isLocal(address)) {
      const { size, copy } = getLocalPicture(address)
      size.then(setLocalSize, () => {})
      copy.then(show, () => show(address))
    } else if (isLocal(before)) {
      const next = new Image()
      next.src = address
      next.decode().then(
        () => {
          show(address)
          releaseLocal(before)
        },
        // The local file still shows it.
        () => {},
      )
    } else show(address)
  }, [address])
  useEffect(() => {
    if (stage !== 'broken') return
    const tryAgain = () => {
      setShown(wanted.current)
      setStage('first')
    }
    addEventListener('online', tryAgain)
    return () => removeEventListener('online', tryAgain)
  }, [stage])

  function onError() {
    const other = stage === 'first' && !isFinal(shown) ? toPngAddress(shown) : undefined
    if (other) setShown(other)
    setStage(other ? 'retried' : 'broken')
  }
  return { shown, localSize, isBroken: stage === 'broken', onError }
}
