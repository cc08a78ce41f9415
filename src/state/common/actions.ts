import { configSlice } from './channel-config'
import { forbidSlice } from './forbid'
import { commonIframeWrapperData } from './framed-page'
import { memberListSlice } from './member-list'
import { channelSlice } from './visited-channel'

/** The actions that most of the page uses, in one record. */
export const actions = {
  ...memberListSlice.actions,
  ...commonIframeWrapperData.actions,
  ...configSlice.actions,
  ...forbidSlice.actions,
  ...channelSlice.actions,
}
