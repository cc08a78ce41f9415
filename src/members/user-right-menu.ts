import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import type { MEMBER_LIST_RIGHT_MENU } from '#common/permission-points'
import { mergeState } from '../store/merge-state'
import type { CardIdentityGroup, Id, UserCardInfo } from './user-card-info'

export type MemberMenuKey = keyof typeof MEMBER_LIST_RIGHT_MENU

export const KNOWN_FIELDS = [
  'uid',
  'nickname',
  'channelNickname',
  'headUrl',
  'forbidVoiceStatus',
  'forbidAudioStatus',
  'userType',
  'robotId',
] as const

/** The member whose menu it is, and where it was opened. */
export interface MenuMember extends Pick<UserCardInfo, (typeof KNOWN_FIELDS)[number]> {
  firstChannelId: Id
  secondChannelId: Id
  hashUid: string
  /** Ids of his identity groups. */
  roles: Id[]
  /** Those on offer; all administrators of rooms are one entry, whose groups stand in the other list. */
  identitiesList: CardIdentityGroup[]
  subChannelAdminList: CardIdentityGroup[]
}

interface UserRightMenu {
  loading: boolean
  visible: boolean
  top: number
  left: number
  /** Empty until he is known. */
  userInfo: MenuMember | Record<string, never>
  rightMenus: MemberMenuKey[]
}

const initialState: UserRightMenu = {
  loading: false,
  visible: false,
  top: 0,
  left: 0,
  userInfo: {},
  rightMenus: [],
}

/** The menu that a right click on a member opens. */
export const userRightMenuSlice = createSlice({
  name: 'userRightMenuSlice',
  initialState,
  reducers: {
    setRightMenuInfo: (state, { payload }: PayloadAction<Partial<UserRightMenu>>) =>
      mergeState(state, payload),
  },
})
