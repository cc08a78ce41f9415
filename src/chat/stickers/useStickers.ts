import { useEffect, useSyncExternalStore } from 'react'
import { OperationServices } from '../../messages/actions/operation-services'
import { getSingleInstance, useService } from '../../services/service-look-up'
import { StickerServices } from './sticker-services'

/** Keeps the user's stickers loaded, also when he collects one from a message. */
export function useStickerLoading() {
  useEffect(() => {
    const stickers = getSingleInstance(StickerServices)
    stickers.getChannelEmoticon()
    const subscription = getSingleInstance(OperationServices)
      .getEmoijSubscribe()
      .subscribe(() => stickers.getChannelEmoticon())
    return () => subscription.unsubscribe()
  }, [])
}

export function useStickers() {
  const stickers = useService(StickerServices)
  return useSyncExternalStore(stickers.subscribe, stickers.getLists)
}
