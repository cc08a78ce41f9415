import type { State } from '../state'
import type { Audience } from './chat'

/** Every user has a client on both, but a channel is served on one of them. */
export type ImPath = 'native' | 'web'

/** As the web API names them to clients. */
export const IM_TYPES = { native: 1, web: 2 } as const

/** Where an audience hears what concerns it. */
export const pathOf = ({ firstChannels }: State, to: Audience): ImPath =>
  typeof to === 'object' && 'firstChannelId' in to
    ? (firstChannels[to.firstChannelId]?.imPath ?? 'native')
    : 'native'
