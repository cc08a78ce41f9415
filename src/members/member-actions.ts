import { ChannelServices } from '../channels/channel-services'
import { CommonServices } from '../channels/common-services'
import { ask } from '../components/ConfirmDialog/modal-confirm'
import { notify } from '../components/ToastHost/notify'
import { getSingleInstance } from '../services/service-look-up'
import { getSetting } from '../services/settings'
import { selectLoginUser } from '../signin/my-user-info'
import { getStore } from '../store/app-store'
import { openLink } from '../text/links'
import { titleBarSlice } from '../window/title-bar'
import { MemberListServices } from './member-list-services'
import { postWithToasts } from './member-requests'
import { mentionMember } from './mention-member'
import type { MemberMenuKey, MenuMember } from './user-right-menu'

/** Where the user and the member stand in the room's voice. */
interface VoiceStanding {
  isSelf: boolean
  isTeamMode: boolean
  isOnSeat: boolean
}

interface MemberAction {
  label: (member: MenuMember) => string
  /** Its number in analytics. */
  code: (member: MenuMember) => number
  isDangerous?: true
  /** Always without it. */
  isShown?: (standing: VoiceStanding) => boolean
  run: (member: MenuMember) => unknown
}

const MIC = 'second/member/audio'
const VOICE = 'audio/manage'

const nameOf = ({ channelNickname, nickname }: MenuMember) => channelNickname || nickname || ''
const placeOf = ({ firstChannelId, secondChannelId }: MenuMember) => ({
  firstChannelId,
  secondChannelId,
})
const confirmed = async (title: string, content: string, isDangerous = false) =>
  (await ask({ title, content, isDangerous })) === 'ok'

/** What the server may offer for a member. "添加身份组" has entries of its own. */
export const MEMBER_ACTIONS: Partial<Record<MemberMenuKey, MemberAction>> = {
  AT: { label: () => '@他', code: () => 1, run: mentionMember },
  PRIVATE: { label: () => '私信', code: () => 2, run: writeLetter },
  TRANSFERTEAMOWNER: {
    label: () => '转让房主',
    code: () => 6,
    run: (member) =>
      setTeamOwner(member, 2, {
        title: '转让房主',
        text: `是否将房主转让给${nameOf(member)}?`,
        success: '已转让房主',
        failure: '转让房主失败',
      }),
  },
  SETTEAMOWNER: {
    label: () => '设为房主',
    code: () => 5,
    run: (member) =>
      setTeamOwner(member, 1, {
        title: '设为房主',
        text: `是否设置${nameOf(member)}为房主?`,
        success: '设为房主成功',
        failure: '设为房主失败',
      }),
  },
  FORBID_VOICE: {
    label: ({ forbidVoiceStatus }) => (forbidVoiceStatus ? '解除禁言' : '禁言'),
    code: () => 14,
    run: (member) =>
      getSingleInstance(CommonServices).updateAllForbidConfig({
        forbidVoiceDialogVisible: true,
        forbidVoiceName: nameOf(member),
        forbidVoiceHashUid: member.hashUid,
        forbidVoiceFirstChannelId: member.firstChannelId,
        forbidVoiceStatus: Boolean(member.forbidVoiceStatus),
      }),
  },
  SWITCH_VOICE: {
    label: ({ forbidAudioStatus }) => (forbidAudioStatus ? '允许开麦' : '闭麦'),
    code: ({ forbidAudioStatus }) => (forbidAudioStatus ? 8 : 7),
    run: switchMicrophone,
  },
  INVITEJOINVOICE: {
    label: () => '邀请上麦',
    code: () => 9,
    isShown: ({ isSelf, isTeamMode, isOnSeat }) => isTeamMode && !isSelf && !isOnSeat,
    run: (member) =>
      postWithToasts(
        `${VOICE}/inviteOnMic`,
        { ...placeOf(member), targetUid: member.uid },
        { success: '已发送邀请', failure: '邀请上麦失败' },
      ),
  },
  LEAVEVOICE: {
    label: () => '下麦',
    code: () => 10,
    isShown: ({ isSelf, isTeamMode, isOnSeat }) => isTeamMode && !isSelf && isOnSeat,
    run: (member) =>
      postWithToasts(
        `${VOICE}/offMic`,
        { ...placeOf(member), toUid: member.uid },
        { success: '下麦成功', failure: '下麦失败' },
      ),
  },
  HANGUP: { label: () => '移出该语音频道', code: () => 11, isDangerous: true, run: hangUp },
  REMOVE: { label: () => '移出频道', code: () => 12, isDangerous: true, run: remove },
}

function writeLetter({ uid = '', hashUid, ...place }: MenuMember): void {
  const store = getStore()
  if (selectLoginUser(store.getState()).timUid === hashUid) notify('info', '无法和自己私信')
  else if (hashUid === getSetting('KE_FU_ROBOT_HASH_UID')) {
    const { firstChannelId, secondChannelId } = place
    const room = `channelId=${firstChannelId}&subChannelId=${secondChannelId}`
    openLink(`${getSetting('KE_FU_URL')}#/?st=channel&${room}`)
  } else store.dispatch(titleBarSlice.actions.writeLetterTo(uid))
}

async function setTeamOwner(
  member: MenuMember,
  type: number,
  texts: { title: string; text: string; success: string; failure: string },
) {
  if (!(await confirmed(texts.title, texts.text))) return
  const fields = { ...placeOf(member), toUid: member.uid, type }
  await postWithToasts(`${VOICE}/setTeamOwner`, fields, texts)
}

async function switchMicrophone(member: MenuMember) {
  const fields = { ...placeOf(member), type: 1, targetHashUid: member.hashUid }
  if (member.forbidAudioStatus) {
    if (!(await confirmed('开麦', '是否允许用户开麦?'))) return
    await postWithToasts(`${MIC}/unmute`, fields, { success: '开麦成功' })
  } else if (await confirmed('闭麦', '是否禁止用户开麦?')) {
    await postWithToasts(`${MIC}/mute`, fields, { success: '闭麦成功' })
  }
}

async function hangUp({ secondChannelId, hashUid: hashId }: MenuMember) {
  const text = '本操作会将用户踢出当前语音子频道，用户在频道内的其他行为不会受影响'
  if (!(await confirmed('移出该语音频道', text, true))) return
  const texts = { success: '移出成功', failure: '移出失败' }
  await postWithToasts('user/audioHangUp', { secondChannelId, hashId }, texts)
}

async function remove({ firstChannelId, hashUid }: MenuMember) {
  const text = '移出频道会将用户加入黑名单，用户无法再次加入频道'
  if (!(await confirmed('移出频道', text, true))) return
  const fields = { firstChannelId, type: 1, hashUid }
  const texts = { success: '移出成功', failure: '移出失败' }
  if (await postWithToasts('first/blacklist/set', fields, texts)) {
    getSingleInstance(MemberListServices).forget(hashUid)
    // The number of members has changed.
    getSingleInstance(ChannelServices).getLv1ChannelInfo(Number(firstChannelId), true)
  }
}
