import defaultChannelAvatar from './pictures/avatar.svg'
import defaultChannelBanner from './pictures/banner.svg'

/** Shown for channels and users without a picture of their own, or when that can't be loaded. */
export { defaultChannelAvatar, defaultChannelBanner }
