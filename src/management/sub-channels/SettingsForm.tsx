import dayjs from 'dayjs'
import { ChannelType } from '#common/channel-kinds'
import { SUB_CHANNEL_RIGHT } from '#common/identity-groups'
import { useFirstChannelInfoByID } from '../../channels/current-channel'
import { ChannelPasswordInput } from '../../components/ChannelPasswordInput/ChannelPasswordInput'
import { ChannelSelect } from '../../components/ChannelSelect/ChannelSelect'
import { ChannelTextArea } from '../../components/ChannelTextArea/ChannelTextArea'
import { SwitchRow } from '../../components/SettingRow/SettingRow'
import { useAppSelector } from '../../store/app-hooks'
import { AccessField } from './AccessField'
import { CategorySelect } from './CategorySelect'
import { ChannelNumMax } from './ChannelNumMax'
import { ContentSources } from './ContentSources'
import { Field } from './Field'
import styles from './fields.module.css'
import { RoomName } from './RoomName'
import {
  accessesOf,
  groupsToChoose,
  kindOf,
  type RoomEdits,
  type SubChannelSettingData,
  withEdits,
} from './room-settings'
import { SlowSpeedModeSlider } from './SlowSpeedModeSlider'
import { settingsDots } from './sub-channel-dots'
import { TopLiveConfig } from './TopLiveConfig'

interface SettingsFormProps {
  firstChannelId: number
  subChannelId: number
  data: SubChannelSettingData
  edits: RoomEdits
  onChange: (changed: RoomEdits) => void
  /** See `TopLiveConfig`. */
  onTopRefusal: (reason: string | undefined) => void
}

/** Shows of a room's settings what its kind has. */
export function SettingsForm(props: SettingsFormProps) {
  const { firstChannelId, subChannelId, data, edits, onChange } = props
  const kind = kindOf(data)
  const { isLive, isVoice, isBlack, isCustomPost } = kind
  const values = withEdits(data, edits)
  const mayMove = useAppSelector(
    (state) => state.permissionReducer.lv1ChannelPermissionData.moreCreateGroup,
  )
  const channelType = useFirstChannelInfoByID(firstChannelId).type
  const ownSwitch = useAppSelector(
    ({ common }) => common.config.secondChannelConfig[subChannelId]?.notifyStatus ?? 0,
  )
  const isNotified = Boolean(edits.notifyStatus ?? ownSwitch)
  const hasTop = isLive && !kind.isCategoryList && channelType !== ChannelType.up
  return (
    <div className={styles.settings}>
      {Number(data.relateId) > 0 && (
        <Field name="房间号">
          <RoomName defaultValue={String(data.relateId)} maxLimit={0} disabled />
        </Field>
      )}
      {kind.isRoomList && (
        <Field name="手动设置多个直播间">
          <ChannelTextArea
            value={values.roomIds}
            placeholder="手动输入多个直播间号，用英文逗号分隔(最多1000个)"
            onChange={(roomIds) => onChange({ roomIds })}
          />
        </Field>
      )}
      {kind.isCategoryList && (
        <Field name="通过二级分区拉取">
          <CategorySelect {...values} modalName="subChannelManageCate" onChange={onChange} />
        </Field>
      )}
      <Field name="子频道名称">
        <RoomName
          defaultValue={values.name}
          placeholder="请输入子频道名称"
          onChange={(name) => onChange({ name })}
        />
      </Field>
      <Field name="子频道简介">
        <RoomName
          defaultValue={values.intro}
          placeholder="请输入子频道简介，作为副标题在前端显示（可选）"
          maxLimit={64}
          onChange={(intro) => onChange({ intro })}
        />
      </Field>
      <Field name="所属分组">
        <ChannelSelect
          modalName="subChannelGroup"
          label="所属分组"
          list={groupsToChoose(data)}
          value={values.groupId}
          disabled={!mayMove}
          onChange={(groupId) => onChange({ groupId: groupId || 0 })}
        />
      </Field>
      {hasTop && (
        <TopLiveConfig
          top={Boolean(values.top)}
          topExpireTime={values.topExpireTime}
          onRefusal={props.onTopRefusal}
          onChange={({ isOpen, time }) =>
            onChange({ top: Number(isOpen), topExpireTime: dayjs(time).format('YYYY-MM-DD') })
          }
        />
      )}
      {!isBlack && !isLive && (
        <Field name="设置口令（选填）" tip="设置口令后，用户需要输入正确口令才能进入子频道">
          <ChannelPasswordInput
            defaultValue={values.password}
            placeholder="请输入6位以内的数字"
            onChange={(password) => onChange({ password })}
          />
        </Field>
      )}
      {kind.isAudio && (
        <Field name="人数上限">
          <ChannelNumMax
            label="人数上限"
            defaultValue={values.maxPeopleNum || 1}
            onChange={(maxPeopleNum) => onChange({ maxPeopleNum })}
          />
        </Field>
      )}
      {isCustomPost && (
        <Field
          name="内容来源（选填）"
          tip={`1.通过话题拉取：关联话题后，该话题内容会持续同步至子频道
2.通过发布人拉取：选择发布人后，该用户发布的内容会持续同步至子频道`}
        >
          <ContentSources {...values} onChange={onChange} />
        </Field>
      )}
      {isCustomPost && values.topics.length > 0 && values.publishers.length > 0 && (
        <Field name="内容展示条件">
          <ChannelSelect
            modalName="displayType"
            label="内容展示条件"
            list={[
              { value: 0, text: '无条件' },
              { value: 1, text: '既参与话题又是发布者' },
            ]}
            value={values.displayType}
            onChange={(displayType) => onChange({ displayType: displayType || 0 })}
          />
        </Field>
      )}
      {(kind.isChat || isVoice) && (
        <Field name="慢速模式">
          <SlowSpeedModeSlider
            sliderValue={values.slowSpeedMode}
            disabled={isBlack}
            handelSliderValue={(slowSpeedMode, slowModeIndex) => {
              onChange({ slowSpeedMode, slowModeIndex })
              settingsDots.slowModePicked(
                { _pinid: String(firstChannelId), _s_pinid: String(subChannelId) },
                slowModeIndex,
              )
            }}
          />
        </Field>
      )}
      {!isLive &&
        accessesOf(data)
          .filter(([type]) => type !== SUB_CHANNEL_RIGHT.AUDIO)
          .map(([type, access]) => {
            const isView = type === SUB_CHANNEL_RIGHT.VIEW
            const speaking = isVoice ? '谁可以文字聊天' : isCustomPost ? '谁可以发布' : '谁可以发言'
            return (
              <AccessField
                key={type}
                name={isView ? '谁可以看' : speaking}
                restricted={isVoice && !isView ? '身份组和特定成员' : '身份组用户'}
                access={access}
                groups={values.rights[type] ?? []}
                roomName={data.secondChannelName}
                disabled={isBlack || (isView && kind.isPost)}
                onChange={(groups) => onChange({ rights: { ...edits.rights, [type]: groups } })}
              />
            )
          })}
      {kind.isChat && (
        <SwitchRow
          name="消息免打扰"
          description="频道主开启后，新用户仅通知@到本人的消息"
          isOn={!isNotified}
          onToggle={() =>
            onChange({
              notifyStatus: edits.notifyStatus === undefined ? Number(!isNotified) : undefined,
            })
          }
        />
      )}
    </div>
  )
}
