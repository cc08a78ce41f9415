import { useEffect, useRef, useState } from 'react'
import { toPngAddress } from './picture-address'

type Stage = 'first' | 'retried' | 'broken'

/** These come as what they are; another format of them is no better. */
const isFinal = (address: string) => /\.(?:png|jpeg|gif|webp|svg)$/.test(address)

/**
 * What to show of a picture. An own one changes from the local file to the server's copy once that is
 * loaded; a broken one is asked for in another format, and again when the network is back.
 */
export function usePicture(address: string) {
  const [shown, setShown] = useState(address)
  const [stage, setStage] = useState<Stage>('first')
  const last = useRef(address)
  useEffect(() => {
    const before = last.current
    last.current = address
    if (before === address) return
    const show = () => {
      setShown(address)
      setStage('first')
    }
    if (!before.startsWith('blob:')) {
      show()
      return
    }
    const next = new Image()
    next.src = address
    next.decode().then(
      () => {
        if (last.current !== address) return
        show()
        URL.revokeObjectURL(before)
      },
      // The local file still shows it.
      () => {},
    )
  }, [address])
  useEffect(() => {
    if (stage !== 'broken') return
    const tryAgain = () => {
      setShown(last.current)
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
  return { shown, isBroken: stage === 'broken', onError }
}
