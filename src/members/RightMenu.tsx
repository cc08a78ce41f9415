import { useEffect } from 'react'
import { dot } from '../analytics/dots'
import { selectSubChannelInfoById } from '../channels/rooms/sub-channels'
import type { MenuEntry } from '../components/PopupMenu/MenuEntries'
import { PopupMenu } from '../components/PopupMenu/PopupMenu'
import { useInteractEvents } from '../services/dialog-bus/useInteractEvents'
import { useService } from '../services/service-look-up'
import { isSameUser, useLoginStore } from '../signin/my-user-info'
import { useAppSelector } from '../store/app-hooks'
import { getStore } from '../store/app-store'
import { UserVolume } from '../voice/controls/UserVolume'
import { useUserVolume } from '../voice/user-volumes'
import { VoiceMode } from '../voice/voice-settings'
import { MEMBER_ACTIONS } from './member-actions'
import { MemberListServices } from './member-list-services'
import { useIdentityEntries } from './useIdentityEntries'
import { useOnRoomChange } from './useOnRoomChange'
import type { MenuMember } from './user-right-menu'

const ADD_GROUP_CODE = 13
const LISTEN_CODE = 3
const VOLUME_CODE = 4

/** What the user can do with a member, wherever he was clicked. */
export function RightMenu() {
  const { visible, loading, top, left, userInfo } = useAppSelector(
    ({ userRightMenuStore }) => userRightMenuStore,
  )
  const list = useService(MemberListServices)
  const close = () => list.resetMemberListRightMenuInfo()
  useInteractEvents(({ type }) => type === 'DESTORY_ALL' && close())
  useOnRoomChange(close)
  if (!visible) return null
  const frame = { at: { x: left, y: top }, onClose: close }
  return loading || !userInfo.hashUid ? (
    <PopupMenu {...frame} id="user-right-menu" label="成员菜单" entries={[]} isLoading />
  ) : (
    <MemberMenu key={userInfo.hashUid} {...frame} member={userInfo as MenuMember} />
  )
}

interface MemberMenuProps {
  at: { x: number; y: number }
  onClose: () => void
  member: MenuMember
}

function MemberMenu({ member, ...frame }: MemberMenuProps) {
  const keys = useAppSelector(({ userRightMenuStore }) => userRightMenuStore.rightMenus)
  const identities = useIdentityEntries(member)
  const [volume, setVolume] = useUserVolume(member.uid)
  const ownUid = useLoginStore('uid')
  const isTeamMode = useAppSelector(
    ({ voiceCornerMenuStore }) => voiceCornerMenuStore.voiceMode === VoiceMode.team,
  )
  const isOnSeat = useAppSelector(({ voiceContentStore }) =>
    voiceContentStore.userList.some((uid) => isSameUser(uid, member.uid)),
  )
  const standing = { isSelf: isSameUser(ownUid, member.uid), isTeamMode, isOnSeat }
  useEffect(() => dot.expose('200500J0100S', describe(member)), [member])

  const entries = keys.flatMap((key): MenuEntry[] => {
    if (key === 'ADD_GROUP') {
      const onClick = () => report(member, ADD_GROUP_CODE)
      const entry = { key, label: '添加身份组', entries: identities, onClick }
      return identities.length > 0 ? [entry] : []
    }
    if (key === 'VOLUME') {
      const entry: MenuEntry = {
        key,
        label: '听TA说话',
        choice: 'any',
        isChecked: volume > 0,
        staysOpen: true,
        onClick() {
          setVolume(volume > 0 ? 0 : 100)
          report(member, LISTEN_CODE)
        },
        below: <UserVolume uid={member.uid} onUse={() => report(member, VOLUME_CODE)} />,
      }
      return standing.isSelf ? [] : [entry]
    }
    const action = MEMBER_ACTIONS[key]
    if (!action || action.isShown?.(standing) === false) return []
    return [
      {
        key,
        label: action.label(member),
        ...(action.isDangerous && { isDangerous: true }),
        onClick() {
          action.run(member)
          report(member, action.code(member))
        },
      },
    ]
  })
  if (entries.length === 0) return null
  return <PopupMenu {...frame} id="user-right-menu" label="成员菜单" entries={entries} />
}

const report = (member: MenuMember, code: number) =>
  dot.click('200500J0100T', { ...describe(member), _act_type: code })

function describe({ firstChannelId, secondChannelId, uid }: MenuMember) {
  const state = getStore().getState()
  const type = selectSubChannelInfoById(state, Number(secondChannelId))?.secondChannelType ?? 0
  return {
    _pinid: firstChannelId,
    _s_pinid: secondChannelId,
    ...(type <= 3 && { _zpindao_type: type }),
    _user_role: state.voiceContentStore.userInfo[String(uid)]?.identityGroupType,
  }
}
