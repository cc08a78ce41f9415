/*
 * Collects the settings of a new room in one `room` state, checks them, sends them and brings the
 * room list up to date. The three tabs show different fields but write to the same state, so what
 * was entered survives a change of tab, and `refusalOf` and `toNewSubChannel` get the tab to judge
 * and convert by. Saving runs in a fixed order: check, create, reload the list, then store the
 * notification setting, which needs the answer of the creation. `Audiences` opens a dialog for
 * each right and writes the answer into the same state.
 */
import { sortBy } from 'es-toolkit'
import { useId, useState } from 'react'
import { RoleGroupType } from '#common/identity-groups'
import type { ApiEnvelope } from '#common/webapi/types'
import { channelRequests } from '../../channels/channel-requests'
import { ChannelServices } from '../../channels/channel-services'
import type { IdentityGroupItem } from '../../channels/identity-groups/identities'
import { IdentityServices } from '../../channels/identity-groups/identity-services'
import { NotifyConfigService } from '../../channels/notify/notify-config-service'
import { selectGroupListOfFirstChannel } from '../../channels/rooms/groups'
import { useLoaded } from '../../channels/useLoaded'
import { ChannelPasswordInput } from '../../components/ChannelPasswordInput/ChannelPasswordInput'
import { ChannelSelect } from '../../components/ChannelSelect/ChannelSelect'
import { Dialog } from '../../components/Dialog/Dialog'
import { Icon } from '../../components/Icon/Icon'
import { SwitchRow } from '../../components/SettingRow/SettingRow'
import { notify } from '../../components/ToastHost/notify'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import { getSetting } from '../../services/settings'
import { getStore } from '../../store/app-store'
import { reverseEscapeChar } from '../../text/entities'
import { ChannelNumMax } from './ChannelNumMax'
import { Field } from './Field'
import styles from './fields.module.css'
import { KeyValueSelect } from './KeyValueSelect'
import { LiveRoomChoice, LiveRoomTop, useLiveRoomLookUp } from './LiveRoomChoice'
import { type NewRoom, refusalOf, type Tab, toNewSubChannel, untouched } from './new-room'
import { RoomName } from './RoomName'
import { SlowSpeedModeSlider } from './SlowSpeedModeSlider'
import { creationDots } from './sub-channel-dots'

const TABS = [
  { tab: 'chat', icon: 'sub-channel-item-1', text: '聊天子频道' },
  { tab: 'voice', icon: 'sub-channel-item-3', text: '语音子频道' },
  { tab: 'live', icon: 'sub-channel-item-5', text: '直播间频道' },
] as const

/**
 * Both are left out when the speaking right is given. For the viewing right the second one stays
 * on offer.
 */
const { GROUP_TYPE_NORMAL, GROUP_TYPE_BLACK } = RoleGroupType

/** Whether a channel's founders choose what newcomers are notified of. */
function hasNoticeSwitch(firstChannelId: number): boolean {
  // Compared as numbers, so spaces around an id do no harm: '12, 34' lists 12 and 34.
  const isListed = getSetting('NOTIFY_SWITCH_CHANNEL_LIST')
    .split(',')
    .some((id) => Number(id) === firstChannelId)
  const mode = getSetting('NOTIFY_SWITCH_MODE')
  // With 34 on the list, channel 34 has the switch in the mode 'whiteList' and lacks it in
  // 'blackList', while channel 56 is the reverse. Other modes give no switch.
  return (mode === 'whiteList' && isListed) || (mode === 'blackList' && !isListed)
}

interface CreateSubChannelProps {
  firstChannelId: number
  onClose: () => void
}

export function CreateSubChannel({ firstChannelId, onClose }: CreateSubChannelProps) {
  const channels = useService(ChannelServices)
  const notices = useService(NotifyConfigService)
  const [tab, setTab] = useState<Tab>('chat')
  // Read from the store once, when the dialog opens, so groups added later do not appear. Id 0 is
  // left out because in `groupId` it means no group.
  const [groups] = useState(() =>
    sortBy(selectGroupListOfFirstChannel(getStore().getState(), firstChannelId), [
      ({ id }) => id,
    ]).filter(({ id }) => id !== 0),
  )
  // The group with the lowest id is chosen beforehand, or none if the channel has no groups.
  const [room, setRoom] = useState<NewRoom>({ ...untouched, groupId: groups[0]?.id ?? 0 })
  // Set by `LiveRoomTop` and kept apart from the room, since it blocks saving but is not sent.
  const [topRefusal, setTopRefusal] = useState<string>()
  // The position on the slider, needed for the usage reports alone; the room itself holds the
  // value that is sent.
  const [slowModeIndex, setSlowModeIndex] = useState(0)
  // Merges into the latest state and not into the `room` of this render, so two changes in quick
  // succession do not undo each other.
  const change = (changed: Partial<NewRoom>) => setRoom((before) => ({ ...before, ...changed }))
  const place = { _pinid: String(firstChannelId) }
  const lookUp = useLiveRoomLookUp({ room, onChange: change })
  // A single live room that has no name yet. Moving the focus into the name fields then starts the
  // look-up, which otherwise waits for the button in `LiveRoomChoice`.
  const isWithoutRoom = tab === 'live' && !room.hasSeveralLiveRooms && !room.name
  // Shared by the form of names and the dialog's `okForm` to tie the two together. The form's own
  // submission is prevented, as it would reload the page; saving goes through `onOk`.
  const form = useId()

  async function save() {
    // What `refusalOf` objects to goes before the refusal of the live room part.
    const refusal = refusalOf(tab, room) ?? topRefusal
    if (refusal) notify('info', refusal)
    // Tested against undefined and not for being empty: an empty refusal also stops the saving,
    // just without a notice.
    if (refusal !== undefined) return false
    const sent = { firstChannelId, ...toNewSubChannel(tab, room) }
    const reply = await channelRequests.createSubChannel(sent)
    // Three outcomes are told apart from here on. Error 0 reloads the list and goes on; another
    // error shows its message, or the general one, and stops; no answer at all shows the general
    // message, reloads the list and stops.
    if (reply?.error !== 0) notify('error', reply?.msg || '网络繁忙')
    // Without an answer it may be there all the same.
    if (!reply || reply.error === 0) channels.getLv2ChannelList(firstChannelId, true)
    if (reply?.error !== 0) return false
    notify('success', '创建成功！')
    const notifyStatus = Number(room.isNotified)
    const config = { notifyStatus, parentChannelID: firstChannelId, canView: true }
    // Comes after the creation because the answer's `data` is the key under which the setting is
    // stored. A notified room gives status 1, a muted one 0.
    notices.updateConfig({ secondChannelConfig: { [String(reply.data)]: config } })
    // Reported in addition to each move of the slider, and just for a chat room that was created
    // with a position above 0.
    if (tab === 'chat' && slowModeIndex > 0) creationDots.slowModePicked(place, slowModeIndex)
    return true
  }
  return (
    <Dialog
      open
      width={628}
      // The tabs stay in their place, however much each has.
      height={720}
      title="创建子频道"
      contentNoPadding
      hasFooterLine
      okText="保存"
      cancelText="取消"
      okForm={form}
      okIsAsync
      onOk={save}
      onClose={onClose}
    >
      <div role="tablist" className={styles.tabs}>
        {TABS.map(({ tab: each, icon, text }) => (
          <button
            key={each}
            type="button"
            role="tab"
            aria-selected={each === tab}
            onClick={() => setTab(each)}
          >
            <Icon type={icon} />
            {text}
          </button>
        ))}
      </div>
      <div className={styles.form}>
        {tab === 'live' && (
          <LiveRoomChoice room={room} onChange={change} lookUp={() => lookUp(true)} />
        )}
        <form
          id={form}
          className={styles.names}
          onSubmit={(event) => event.preventDefault()}
          onFocus={() => isWithoutRoom && lookUp(false)}
        >
          <Field name="子频道名称">
            <RoomName
              defaultValue={room.name}
              placeholder="请输入子频道名称"
              autoFocus
              onChange={(name) => change({ name })}
            />
          </Field>
          <Field name="子频道简介">
            <RoomName
              defaultValue={room.intro}
              placeholder="请输入子频道简介，作为副标题在前端显示（可选）"
              maxLimit={64}
              onChange={(intro) => change({ intro })}
            />
          </Field>
        </form>
        <Field name="所属分组">
          <ChannelSelect
            modalName="newSubChannelGroup"
            label="所属分组"
            list={groups.map(({ id: value, name: text }) => ({ value, text }))}
            value={room.groupId}
            placeholder="无"
            onChange={(groupId) => change({ groupId: groupId || 0 })}
          />
        </Field>
        {tab === 'live' ? (
          <LiveRoomTop {...{ firstChannelId, room, onChange: change, onRefusal: setTopRefusal }} />
        ) : (
          <>
            <Field name="设置口令（选填）" tip="设置口令后，用户需要输入正确口令才能进入子频道">
              <ChannelPasswordInput
                defaultValue={room.password}
                placeholder="请输入6位以内的数字"
                onChange={(password) => change({ password })}
              />
            </Field>
            <Field name="慢速模式">
              <SlowSpeedModeSlider
                sliderValue={room.slowSpeedMode}
                handelSliderValue={(slowSpeedMode, index) => {
                  // Value and position are kept side by side, so both have to be set whenever the
                  // slider moves.
                  change({ slowSpeedMode })
                  setSlowModeIndex(index)
                  creationDots.slowModePicked(place, index)
                }}
              />
            </Field>
            {tab === 'voice' && (
              <Field name="人数上限">
                <ChannelNumMax
                  label="人数上限"
                  defaultValue={room.maxPeopleNum}
                  onChange={(maxPeopleNum) => change({ maxPeopleNum })}
                />
              </Field>
            )}
            <Audiences tab={tab} firstChannelId={firstChannelId} room={room} onChange={change} />
          </>
        )}
        {tab === 'chat' && hasNoticeSwitch(firstChannelId) && (
          <SwitchRow
            name="消息免打扰"
            isOn={!room.isNotified}
            onToggle={() => change({ isNotified: !room.isNotified })}
          />
        )}
      </div>
    </Dialog>
  )
}

interface AudiencesProps {
  tab: Tab
  firstChannelId: number
  room: NewRoom
  onChange: (changed: Partial<NewRoom>) => void
}

/** Who may see the room and who may speak in it. */
function Audiences({ tab, firstChannelId, room, onChange }: AudiencesProps) {
  const bus = useService(InteractServices)
  const identities = useService(IdentityServices)
  // The service gives bare data, so it is wrapped as a successful reply for `useLoaded`. A missing
  // answer is passed on as it is, and the rows stay disabled as long as `all` is not there.
  const [all] = useLoaded(async () => {
    const data = await identities.getGroupAndIdentity(firstChannelId)
    return data && ({ error: 0, data } as ApiEnvelope<typeof data>)
  })
  // A voice room stores who may write in `writers`, a chat room who may speak in `speakers`. The
  // two are separate fields, so a choice made on one tab does not show on the other, while
  // `viewers` is common to both. The literal types let `field` index the room.
  const speaking =
    tab === 'voice'
      ? ({ title: '谁可以文字聊天', field: 'writers' } as const)
      : ({ title: '谁可以发言', field: 'speakers' } as const)
  const rows = [{ title: '谁可以看', field: 'viewers' } as const, speaking]
  return (
    <Field name="子频道权限">
      {rows.map(({ title, field }) => (
        <KeyValueSelect
          key={field}
          label={title}
          value={summaryOf(room[field])}
          disabled={!all}
          onClick={() =>
            bus.emit('SHOW_DIALOG', {
              subType: 'DIALOG_CAN_LOOK',
              params: {
                title,
                totalGroups: (all ?? []).filter(
                  ({ type }) =>
                    type !== GROUP_TYPE_NORMAL &&
                    (field === 'viewers' || type !== GROUP_TYPE_BLACK),
                ),
                initSelects: room[field],
                // Writes to the field of the row that was clicked; an empty answer means
                // everybody.
                onConfirm: (groups) => onChange({ [field]: groups }),
              },
            })
          }
        />
      ))}
    </Field>
  )
}

/**
 * Names are joined by commas, so groups a and b give 'a,b'. No groups means everybody and is shown
 * as such.
 */
const summaryOf = (groups: IdentityGroupItem[]) =>
  groups.map(({ name }) => reverseEscapeChar(name)).join(',') || '全部'
