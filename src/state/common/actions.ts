import { configSlice } from './channel-config'
import { forbidSlice } from './forbid'
import { commonIframeWrapperData } from './framed-page'
import { memberListStatusSlice } from './member-list'
import { channelSlice } from './visited-channel'

/** The actions that most of the page uses, in one record. */
export const actions = {
  ...memberListStatusSlice.actions,
  ...commonIframeWrapperData.actions,
  ...configSlice.actions,
  ...forbidSlice.actions,
  ...channelSlice.actions,
}
