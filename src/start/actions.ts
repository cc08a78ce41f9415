import { commonIframeWrapperData } from '../activities/framed-page'
import { configSlice } from '../channels/channel-config'
import { channelSlice } from '../channels/visited-channel'
import { forbidSlice } from '../members/forbid'
import { memberListStatusSlice } from '../members/member-list-status'

/** The actions that most of the page uses, in one record. */
export const actions = {
  ...memberListStatusSlice.actions,
  ...commonIframeWrapperData.actions,
  ...configSlice.actions,
  ...forbidSlice.actions,
  ...channelSlice.actions,
}
