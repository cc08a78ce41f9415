import avatar from './pictures/avatar.svg'
import banner from './pictures/banner.svg'

/** Shown for channels and users without a picture of their own, or when that can't be loaded. */
export const defaultChannelAvatar = avatar

/** Shown on the card of a channel without a banner of its own. */
export const defaultChannelBanner = banner
