import { useEffect, useEffectEvent, useRef } from 'react'
import { useService } from '../../services/service-look-up'
import { SoundManager } from '../../voice/sound-manager'

const PREVIEW_DELAY = 300

/** Lets a new volume be heard, once, after the slider is let go. Gives what tells of a change. */
export function useVolumePreview(volume: number): () => void {
  const sounds = useService(SoundManager)
  const isArmed = useRef(false)
  const play = useEffectEvent(() => {
    // 0 would stand for the volume of all hint sounds.
    if (volume > 0) sounds.palyTestSound(undefined, volume)
  })
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>
    const onRelease = () => {
      if (!isArmed.current) return
      isArmed.current = false
      timer = setTimeout(play, PREVIEW_DELAY)
    }
    // Keys move a slider as well.
    addEventListener('pointerup', onRelease)
    addEventListener('keyup', onRelease)
    return () => {
      clearTimeout(timer)
      removeEventListener('pointerup', onRelease)
      removeEventListener('keyup', onRelease)
    }
  }, [])
  return () => {
    isArmed.current = true
  }
}
