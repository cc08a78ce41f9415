import dayjs from 'dayjs'
import { useInsertionEffect, useRef } from 'react'
import { ChannelType } from '#common/channel-kinds'
import { useFirstChannelInfoByID } from '../../channels/current-channel'
import { readRoomInfo } from '../../channels/rooms/live-room-info'
import { ChannelRadioGroup } from '../../components/ChannelRadioGroup/ChannelRadioGroup'
import { ChannelTextArea } from '../../components/ChannelTextArea/ChannelTextArea'
import { notify } from '../../components/ToastHost/notify'
import { CategorySelect } from './CategorySelect'
import { Field } from './Field'
import styles from './fields.module.css'
import type { NewRoom } from './new-room'
import { RoomName } from './RoomName'
import { TopLiveConfig } from './TopLiveConfig'

interface LiveRoomProps {
  room: NewRoom
  onChange: (changed: Partial<NewRoom>) => void
}

/**
 * Finds the live room whose number was typed. Its streamer gives the room its name, on request also in
 * place of another one.
 */
export function useLiveRoomLookUp({ room, onChange }: LiveRoomProps) {
  const newest = useRef(room)
  useInsertionEffect(() => {
    newest.current = room
  })
  return async (replacesName: boolean) => {
    const number = room.typedLiveRoomId
    if (!number || room.liveRoomId) return
    const reply = await readRoomInfo(number)
    const { typedLiveRoomId, name } = newest.current
    if (number !== typedLiveRoomId) return
    const { rid, nickName } = reply?.data ?? {}
    if (!rid) notify('info', reply?.msg || (reply ? '无效的房间号' : '网络繁忙'))
    else onChange({ liveRoomId: rid, name: (!replacesName && name) || `${nickName}的直播间` })
  }
}

/** Which live rooms a room stands for: one, those of a list, or those of a category. */
export function LiveRoomChoice({ room, onChange, lookUp }: LiveRoomProps & LookUp) {
  return (
    <>
      <Field name="直播间设置">
        <ChannelRadioGroup
          label="直播间设置"
          radioList={[
            { value: 0, text: '单个直播间' },
            { value: 1, text: '多个直播间' },
          ]}
          value={Number(room.hasSeveralLiveRooms)}
          onChange={(value) => onChange({ hasSeveralLiveRooms: value === 1 })}
        />
        {!room.hasSeveralLiveRooms && <LiveRoomNumber {...{ room, onChange, lookUp }} />}
      </Field>
      {room.hasSeveralLiveRooms && (
        <Field name="通过如下方式选择直播间（只能2选1）">
          <ChannelTextArea
            value={room.roomIds}
            placeholder="手动输入多个直播间号，用英文逗号分隔(最多1000个)"
            onChange={(roomIds) => onChange({ roomIds })}
          />
          <CategorySelect
            {...room}
            modalName="roomSettingsCate"
            onChange={(category) =>
              onChange({ ...category, ...(category.cate2Id > 0 && { top: 0, topExpireTime: '' }) })
            }
          />
        </Field>
      )}
    </>
  )
}

interface LookUp {
  lookUp: () => void
}

function LiveRoomNumber({ room, onChange, lookUp }: LiveRoomProps & LookUp) {
  const isFound = room.liveRoomId > 0
  return (
    <RoomName
      defaultValue={room.typedLiveRoomId}
      maxLimit={0}
      placeholder="请输入直播间号"
      disabled={isFound}
      onChange={(text) => onChange({ typedLiveRoomId: text.replace(/\D/g, '') })}
      suffix={
        <button
          type="button"
          className={styles.action}
          onClick={isFound ? () => onChange({ liveRoomId: 0 }) : lookUp}
        >
          {isFound ? '修改' : '确定'}
        </button>
      }
    />
  )
}

/** Live rooms of a category can't all stand in the channel's player. */
export function LiveRoomTop({
  firstChannelId,
  room,
  onChange,
  onRefusal,
}: LiveRoomProps & { firstChannelId: number; onRefusal: (reason: string | undefined) => void }) {
  const { type } = useFirstChannelInfoByID(firstChannelId)
  if (type === ChannelType.up || (room.hasSeveralLiveRooms && room.cate2Id > 0)) return null
  return (
    <TopLiveConfig
      top={room.top > 0}
      topExpireTime={room.topExpireTime}
      onRefusal={onRefusal}
      onChange={({ isOpen, time }) =>
        onChange({ top: Number(isOpen), topExpireTime: dayjs(time).format('YYYY-MM-DD') })
      }
    />
  )
}
