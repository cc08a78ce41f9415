import type { ComponentProps, MouseEvent } from 'react'
import { dot } from '../analytics/dots'
import { change } from '../channels/channel-api'
import { selectCurrentVisitChannelID } from '../channels/visit/current-visit'
import { placeNow } from '../channels/visit/place'
import { Avatar } from '../components/Avatar/Avatar'
import { Button } from '../components/Button/Button'
import { Empty } from '../components/Empty/Empty'
import { HoverPopup } from '../components/HoverPopup'
import { getSingleInstance } from '../services/service-look-up'
import { selectLoginUserId } from '../signin/my-user-info'
import { useAppDispatch, useAppSelector } from '../store/app-hooks'
import { getStore } from '../store/app-store'
import { ChannelVoiceListServices } from '../voice/channel-voice-list-services'
import { voiceChannelControlPanelSlice } from '../voice/voice-connection'
import { VoiceMode } from '../voice/voice-settings'
import styles from './queue.module.css'
import type { MicrophoneQueue } from './useMicrophoneQueue'

/** What a click does by where the user stands. Codes are those of analytics. */
const MicroOperList = {
  apply: { text: '申请上麦', path: 'applyMic', code: '200500J0400F' },
  enter: { text: '上麦', path: 'applyMic', code: '200500J0400I' },
  cancel: { text: '取消申请', path: 'cancelMic', code: '200500J0400G' },
  leave: { text: '下麦', path: 'offMic', code: '200500J0400H' },
}

const DotComNameMap = { agree: 1, reject: 2, agreeAll: 3, rejectAll: 4 }

const roomIds = () => {
  const { firstChannelId, secondChannelId } = selectCurrentVisitChannelID()
  return { firstChannelId, secondChannelId }
}

function place() {
  const { firstChannelId: _pinid, secondChannelId: _s_pinid } = roomIds()
  const state = getStore().getState()
  const me = state.voiceContentStore.userInfo[Number(selectLoginUserId(state))]
  return { _pinid, _s_pinid, _user_role: me?.identityGroupType }
}

/** In team mode people speak from a seat: here they come to one, and leave it. */
export function GroupModeOper({ status, applicants, setWaiting }: MicrophoneQueue) {
  const dispatch = useAppDispatch()
  const isTeam = useAppSelector(
    ({ voiceCornerMenuStore }) => voiceCornerMenuStore.voiceMode === VoiceMode.team,
  )
  const isLeading = useAppSelector(
    ({ permissionReducer }) => permissionReducer.lv2ChannelPermissionData.micromanage,
  )
  if (!isTeam) return null
  const { text, path, code } = MicroOperList[status]

  async function act() {
    dot.click(code, place())
    const room = roomIds()
    const isStillThere = placeNow()
    const reply = await change(`audio/mic/${path}`, room)
    if (reply?.error !== 0) return
    if (status === 'leave') {
      const { togglePublishStreamState } = voiceChannelControlPanelSlice.actions
      dispatch(togglePublishStreamState({ sid: room.secondChannelId, isPublish: false }))
    }
    if (!isStillThere()) return
    if (status === 'leave') {
      const list = getSingleInstance(ChannelVoiceListServices)
      const me = Number(selectLoginUserId(getStore().getState()))
      list.setStage(list.stage.filter((uid) => uid !== me))
    } else if (status !== 'enter') setWaiting(status === 'apply')
  }
  return (
    <div className={styles.queue}>
      <GroupModeOperBtn
        theme={status === 'apply' || status === 'enter' ? 'blue' : 'gray'}
        tooltip={status === 'apply' ? '点击申请上麦，等待通过' : undefined}
        onClick={act}
      >
        {text}
      </GroupModeOperBtn>
      {isLeading && <MicrophoneApplyManage applicants={applicants} />}
    </div>
  )
}

interface GroupModeOperBtnProps extends ComponentProps<'button'> {
  theme?: 'blue' | 'gray'
  tooltip?: string | undefined
}

const GroupModeOperBtn = ({ theme = 'blue', tooltip, ...rest }: GroupModeOperBtnProps) => (
  <Button typeColor={theme === 'blue' ? 1 : 2} data-hint={tooltip} {...rest} />
)

/** Who would like to speak, for those who let people up. */
function MicrophoneApplyManage({ applicants }: Pick<MicrophoneQueue, 'applicants'>) {
  const people = useAppSelector(({ voiceContentStore }) => voiceContentStore.userInfo)

  function answer({ detail }: MouseEvent, action: keyof typeof DotComNameMap, targetUid?: number) {
    // The second click of a double one would meet whoever has moved up.
    if (detail > 1) return
    dot.click('200500J0400K', { ...place(), _com_name: String(DotComNameMap[action]) })
    if (applicants.length === 0) return
    change(`audio/mic/${action}`, { ...roomIds(), ...(targetUid && { targetUid }) })
  }
  return (
    <HoverPopup
      className={styles.applicants}
      hideAfter={300}
      popup={() => (
        <section className={styles.popup} aria-label="上麦申请">
          <div className={styles.panel}>
            {applicants.length === 0 && <Empty size={80} emptyText="暂无用户举手" />}
            <ul className={styles.rows}>
              {applicants.map((uid) => {
                const { avatar, channelNickname, nickname } = people[uid] ?? {}
                const name = channelNickname || nickname
                return (
                  <li key={uid} aria-label={name}>
                    <Avatar size={24} src={avatar} alt="" />
                    <span className={styles.name} data-hint={name}>
                      {name}
                    </span>
                    <Button onClick={(event) => answer(event, 'agree', uid)}>通过</Button>
                    <Button typeColor={2} onClick={(event) => answer(event, 'reject', uid)}>
                      拒绝
                    </Button>
                  </li>
                )
              })}
            </ul>
            <footer className={styles.all}>
              <Button
                data-dim={applicants.length === 0}
                onClick={(event) => answer(event, 'agreeAll')}
              >
                全部通过
              </Button>
              <Button
                data-dim={applicants.length === 0}
                typeColor={2}
                onClick={(event) => answer(event, 'rejectAll')}
              >
                一键拒绝
              </Button>
            </footer>
          </div>
        </section>
      )}
    >
      <GroupModeOperBtn theme="gray" onPointerEnter={() => dot.view('200500J0400J', place())}>
        上麦申请({applicants.length})
      </GroupModeOperBtn>
    </HoverPopup>
  )
}
