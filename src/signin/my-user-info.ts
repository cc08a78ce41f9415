import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import type { PageLoginInfo } from '#common/ipc/sign-in'
import type { RootState } from '../start/create-store'
import { mergeState } from '../store/merge-state'
import { createSliceHook } from '../store/slice-hook'

/** The user's standing in the visited sub-channel. */
interface SubChannelStanding {
  inside: number
  isOwner: number
  highestIdentityGroupId: string | number
  showTagList: unknown[]
}

export interface MyUserInfo {
  uid: string | number
  uName: string
  avatar: string
  nickname: string
  /** Empty while signed out. */
  token: string
  did: string
  jwt_token: string
  /** "idle" while not known yet or signed out since the start, "failed" once signed out later. */
  loginStatus: 'idle' | 'success' | 'failed'
  /** The user's name on the platform. */
  zervaName: string
  /** The id by which the messaging service knows the user. */
  timUid?: string
  phoneStatus?: number
  mobilePhone?: string
  userSubChannelInfo: SubChannelStanding
  /** From the host's sign-in record. */
  short_token?: string
  biz_type?: number
  client_type?: string | number
  long_token_id?: string | number
  expire_in?: number
  version?: string
  isInit?: boolean
}

const initialState: MyUserInfo = {
  uid: '',
  uName: '',
  avatar: '',
  nickname: '',
  token: '',
  did: '',
  jwt_token: '',
  loginStatus: 'idle',
  zervaName: '',
  userSubChannelInfo: { inside: 0, isOwner: 0, highestIdentityGroupId: '', showTagList: [] },
}

/** Ids come as numbers and as texts. */
export const isSameUser = (one: unknown, other: unknown) => String(one) === String(other)

/** What the signed-in user is called and where he stands. Effects stand in my-user-info-effects.ts. */
export const myUserInfoSlice = createSlice({
  name: 'myUserInfo',
  initialState,
  reducers: {
    updateLoginState(
      state,
      { payload }: PayloadAction<Partial<PageLoginInfo> & { isInit?: boolean }>,
    ) {
      if (payload.token) {
        // Another user must not appear under the last one's name until his own has arrived.
        const known = isSameUser(payload.uid, state.uid) ? state : initialState
        return { ...known, ...payload, loginStatus: 'success' }
      }
      const loginStatus = payload.isInit ? 'idle' : 'failed'
      return { ...state, token: '', nickname: '', avatar: '', uid: '', loginStatus }
    },
    updateTimUid(state, { payload }: PayloadAction<string>) {
      state.timUid = payload
    },
    /** @offered */
    resetLoginStatus(state, { payload }: PayloadAction<MyUserInfo['loginStatus']>) {
      state.loginStatus = payload
    },
    /** @offered */
    updateMyUID(state, { payload }: PayloadAction<string | number>) {
      state.uid = payload
    },
    /** @offered */
    updateMyNickname(state, { payload }: PayloadAction<string>) {
      state.nickname = payload
    },
    /** @offered */
    updateMyAvatar(state, { payload = '' }: PayloadAction<string | undefined>) {
      state.avatar = `${payload}middle.jpg`
    },
    updateUserInfo(state, { payload }: PayloadAction<Partial<MyUserInfo>>) {
      Object.assign(state, payload)
    },
    updateUserSubChannelInfo(state, { payload }: PayloadAction<Partial<SubChannelStanding>>) {
      state.userSubChannelInfo = mergeState(state.userSubChannelInfo, payload)
    },
    logout: () => initialState,
  },
})

const { updateUserInfo, updateUserSubChannelInfo } = myUserInfoSlice.actions
export const UserSliceAction = { updateUserInfo, updateUserSubChannelInfo }

export const selectLoginUser = (state: RootState) => state.user.myUserInfo
export const selectLoginUserId = (state: RootState) => selectLoginUser(state).uid

export const useLoginStore = createSliceHook(selectLoginUser)
