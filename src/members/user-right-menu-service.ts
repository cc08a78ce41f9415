import { pick } from 'es-toolkit'
import { isVoiceType } from '#common/channel-kinds'
import { RoleGroupType } from '#common/identity-groups'
import { MEMBER_LIST_RIGHT_MENU_PERMISSION as points } from '#common/permission-points'
import { isVisitorOf } from '../channels/me/membership'
import { selectSubChannelInfoById } from '../channels/rooms/sub-channels'
import { selectCurrentVisitChannelID } from '../channels/visit/current-visit'
import { notify } from '../components/ToastHost/notify'
import { LatestLoad } from '../services/latest-load'
import { getSingleInstance } from '../services/service-look-up'
import { StreamServices } from '../services/streams'
import { Service } from '../signin/service-base'
import {
  type CardIdentityGroup,
  type Id,
  type MemberPlace,
  requestUserCard,
  type UserCardInfo,
} from './user-card-info'
import {
  KNOWN_FIELDS,
  type MemberMenuKey,
  type MenuMember,
  userRightMenuSlice,
} from './user-right-menu'

type Box = Pick<DOMRect, 'top' | 'bottom' | 'left' | 'width' | 'height'>
interface Offset {
  left?: number
  top?: number
}

/** In the order of the menu. */
const KEYS: readonly MemberMenuKey[] = [
  'AT',
  'PRIVATE',
  'VOLUME',
  'TRANSFERTEAMOWNER',
  'SETTEAMOWNER',
  'FORBID_VOICE',
  'SWITCH_VOICE',
  'ADD_GROUP',
  'INVITEJOINVOICE',
  'LEAVEVOICE',
  'HANGUP',
  'REMOVE',
]
const WIDTH = 170

/** Opens the menu of a member. Only the one who was clicked last gets it, as long as it is open. */
export class UserRightMenuService extends Service {
  readonly #load = new LatestLoad()

  constructor() {
    super()
    getSingleInstance(StreamServices).subscribe('VOICE_MEMBER_LEFT', (uid) => {
      const { userInfo } = this.getState().userRightMenuStore
      if (Number(userInfo.uid) === uid) this.resetRightMenuInfo()
    })
  }

  showMenu(
    element: Element,
    firstChannelId: Id,
    secondChannelId: Id,
    hashId: string,
    offset?: Offset,
  ): Promise<void> {
    const box = element.getBoundingClientRect()
    return this.showMenuByPosition(box, firstChannelId, secondChannelId, hashId, offset)
  }

  async showMenuByPosition(
    box: Box,
    firstChannelId: Id,
    secondChannelId: Id,
    hashId: string,
    offset: Offset = {},
  ): Promise<void> {
    if (isVisitorOf(this.getState(), firstChannelId) || this.#isOutsideVoiceRoom()) return
    const isWanted = this.#load.start()
    const position = getPosition(box, offset)
    this.setRightMenuInfo({
      ...position,
      loading: true,
      visible: true,
      userInfo: {},
      rightMenus: [],
    })
    const place = { firstChannelId, secondChannelId, hashId }
    const reply = await requestUserCard(place)
    if (!isWanted()) return
    if (reply?.error !== 0) {
      this.resetRightMenuInfo()
      notify('info', reply?.msg || '请求失败')
      return
    }
    const card = reply.data ?? {}
    this.setRightMenuInfo({
      loading: false,
      userInfo: toMenuMember(place, card),
      rightMenus: KEYS.filter((key) => card.userRightMenuList?.includes(points[key])),
    })
  }

  setRightMenuInfo(changes: Parameters<typeof userRightMenuSlice.actions.setRightMenuInfo>[0]) {
    this.dispatch(userRightMenuSlice.actions.setRightMenuInfo(changes))
  }

  resetRightMenuInfo(): void {
    this.#load.end()
    if (!this.getState().userRightMenuStore.visible) return
    const closed = { loading: false, visible: false, top: 0, left: 0 }
    this.setRightMenuInfo({ ...closed, userInfo: {}, rightMenus: [] })
  }

  /** Whoever only looks on there can do nothing with those who talk. */
  #isOutsideVoiceRoom(): boolean {
    const { secondChannelId, isJoinedVoiceChannel } = selectCurrentVisitChannelID(this.getState())
    const room = selectSubChannelInfoById(this.getState(), secondChannelId)
    return isVoiceType(room?.secondChannelType) && !isJoinedVoiceChannel
  }
}

/** In the middle of what was clicked. The menu itself keeps within the window. */
const getPosition = ({ top, left, width, height }: Box, offset: Offset) => ({
  top: top + height / 2 + (Number(offset.top) || 0),
  left: left + (width - WIDTH) / 2 + (Number(offset.left) || 0),
})

function toMenuMember({ hashId, ...place }: MemberPlace, card: UserCardInfo): MenuMember {
  const { userIdentityGroupList = [], userSubAdminIdentityGroupList = [] } = card
  return {
    ...pick(card, [...KNOWN_FIELDS]),
    ...place,
    hashUid: hashId,
    roles: [...userIdentityGroupList, ...userSubAdminIdentityGroupList].map(
      ({ identityGroupId }) => identityGroupId,
    ),
    ...foldSubChannelAdmins(card.menuIdentityGroupList),
  }
}

/** The administrators of all rooms are one entry, at the place of their first group. */
export function foldSubChannelAdmins(groups: CardIdentityGroup[] = []) {
  const isAdmins = ({ identityGroupType }: CardIdentityGroup) =>
    identityGroupType === RoleGroupType.GROUP_TYPE_SUB_ADMIN
  const subChannelAdminList = groups.filter(isAdmins)
  const [first] = subChannelAdminList
  return {
    identitiesList: groups.filter((group) => group === first || !isAdmins(group)),
    subChannelAdminList,
  }
}
