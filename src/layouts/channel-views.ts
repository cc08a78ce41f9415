import { loadedLater } from '../components/loaded-later'
import { OpenChannel } from '../side-bar/column/SubChannelColumn'

export const Home = loadedLater(async () => (await import('./Home')).Home)
export const RoomSkeleton = loadedLater(async () => (await import('./RoomSkeleton')).RoomSkeleton)

/** What only channels show: the page starts without its code. */
export const loadChannelViews = () =>
  Promise.all([OpenChannel.prepare(), RoomSkeleton.prepare(), Home.prepare()])
