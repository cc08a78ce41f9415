import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { mergeState } from '../store/merge-state'
import type { InnerLinkRules } from './inner-links'
import { type OffsiteLink, OffsiteLinkWhiteList } from './offsite-sites'

interface OffsiteLinks {
  /** Sites whose links are shown as cards. */
  IdentifiableOffsiteLink: readonly OffsiteLink[]
  /** How links of the platform itself are read; null until the server has told. */
  InnerLinkParseRules: InnerLinkRules | null
}

const initialState: OffsiteLinks = {
  IdentifiableOffsiteLink: OffsiteLinkWhiteList,
  InnerLinkParseRules: null,
}

/** Which links in messages the client knows to show. */
export const offsiteLinkSlice = createSlice({
  name: 'offsiteLinkStore',
  initialState,
  reducers: {
    update(state, { payload }: PayloadAction<Pick<OffsiteLinks, 'IdentifiableOffsiteLink'>>) {
      const { IdentifiableOffsiteLink: links } = payload
      state.IdentifiableOffsiteLink = mergeState(state.IdentifiableOffsiteLink, links, true)
    },
    updateInnerLinkParseRules(
      state,
      { payload }: PayloadAction<Pick<OffsiteLinks, 'InnerLinkParseRules'>>,
    ) {
      const { InnerLinkParseRules: rules } = payload
      state.InnerLinkParseRules = mergeState(state.InnerLinkParseRules, rules, true)
    },
  },
})
