import { createSlice, type PayloadAction } from '@reduxjs/toolkit'
import { pickBy, sortBy } from 'es-toolkit'
import { mergeState } from '../store/merge-state'
import { VoiceMode } from './voice-settings'

export interface VoiceMenuItem {
  id: number | string
  /** Place in the menu. */
  sort?: number
  text?: string
  callback?: () => void
  disabled?: boolean
  isHidden?: boolean
}

interface VoiceCornerMenu {
  isShowMenu: boolean
  menuList: VoiceMenuItem[]
  voiceMode: VoiceMode
  showSelect: boolean
  showMemberList: boolean
}

const initialState: VoiceCornerMenu = {
  isShowMenu: false,
  menuList: [],
  voiceMode: VoiceMode.free,
  showSelect: false,
  showMemberList: false,
}

const inOrder = (items: VoiceMenuItem[]) => sortBy(items, [({ sort }) => sort || 0])

function addOrUpdate(state: VoiceCornerMenu, { payload }: PayloadAction<VoiceMenuItem>) {
  const held = state.menuList.find(({ id }) => id === payload.id)
  if (held) mergeState(held, payload)
  else state.menuList = inOrder([...state.menuList, payload])
}

export const voiceCornerMenuSlice = createSlice({
  name: 'voiceCornerMenuSlice',
  initialState,
  reducers: {
    showMenu(state) {
      state.isShowMenu = true
    },
    hideMenu(state) {
      state.isShowMenu = false
    },
    showVoiceMode(state) {
      state.showSelect = true
    },
    hideVoiceMode(state) {
      state.showSelect = false
    },
    toggleShowMemberList(state) {
      state.showMemberList = !state.showMemberList
    },
    setVoiceMode(state, { payload }: PayloadAction<VoiceMode>) {
      state.voiceMode = payload
    },
    addMenuItem: addOrUpdate,
    updateMenuItem: addOrUpdate,
    removeMenuItem(state, { payload }: PayloadAction<VoiceMenuItem['id']>) {
      const index = state.menuList.findIndex(({ id }) => id === payload)
      if (index >= 0) state.menuList.splice(index, 1)
    },
    /** What a given item leaves empty stays as it was. */
    updateMenuList(state, { payload }: PayloadAction<VoiceMenuItem[]>) {
      const items = new Map<VoiceMenuItem['id'], VoiceMenuItem>()
      for (const item of [...state.menuList, ...payload]) {
        const held = items.get(item.id)
        items.set(item.id, held ? { ...held, ...pickBy(item, Boolean) } : item)
      }
      state.menuList = inOrder([...items.values()])
    },
  },
})
