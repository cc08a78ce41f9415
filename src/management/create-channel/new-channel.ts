import { createContext, useContext } from 'react'

export const NO_ANSWER = '网络异常, 请稍后再试'

/** What the founder has chosen so far, on all pages of the window. */
export interface NewChannel {
  /** Made from his nickname. */
  defaultChannelName: string
  channelName: string
  channelAvatarUrl: string
  channelBannerUrl: string
  /** 0 for none. */
  templateId: number
  /** The name is still the suggested one, and he hasn't touched it. */
  isInitial: boolean
}

type Store = [channel: NewChannel, update: (changes: Partial<NewChannel>) => void]

export const CreateChannelStoreContext = createContext<Store | undefined>(undefined)

export function useNewChannel(): Store {
  const store = useContext(CreateChannelStoreContext)
  if (!store) throw new Error('Missing CreateChannelStoreContext in the tree')
  return store
}
