import { useEffect, useState } from 'react'
import { LatestLoad } from '../../services/latest-load'

export type OkHandler = () => unknown

interface OkProps {
  open?: boolean
  onOk?: OkHandler
  okIsAsync?: boolean
  onClose?: () => void
}

/**
 * What the OK button does. An answer that arrives after the dialog was closed another way is
 * dropped: by then it may be open again for something else.
 */
export function useOk({ open, onOk, okIsAsync, onClose }: OkProps) {
  const [isPending, setIsPending] = useState(false)
  const [answers] = useState(() => new LatestLoad())
  useEffect(() => {
    if (!open) return
    return () => {
      answers.end()
      setIsPending(false)
    }
  }, [open, answers])

  const ok = async () => {
    if (isPending) return
    const answer = onOk?.()
    if (!okIsAsync || !(answer instanceof Promise)) {
      onClose?.()
      return
    }
    const isWanted = answers.start()
    setIsPending(true)
    try {
      if ((await answer) && isWanted()) onClose?.()
    } finally {
      if (isWanted()) setIsPending(false)
    }
  }
  return { isPending, ok }
}
