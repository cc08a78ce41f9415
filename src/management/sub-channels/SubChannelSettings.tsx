import { useEffect, useEffectEvent, useState } from 'react'
import type { ApiEnvelope } from '#common/webapi/types'
import { newestOf, replyOf } from '../../channels/channel-api'
import { PermissionServices } from '../../channels/me/permission-services'
import { configSlice } from '../../channels/notify/channel-config'
import { ChildChannelServices } from '../../channels/rooms/child-channel-services'
import { useLoaded } from '../../channels/useLoaded'
import { readPlace } from '../../channels/visit/place'
import { ask } from '../../components/ConfirmDialog/modal-confirm'
import { Dialog } from '../../components/Dialog/Dialog'
import { DialogPages } from '../../components/DialogPages/DialogPages'
import { Spin } from '../../components/Spin/Spin'
import { notify } from '../../components/ToastHost/notify'
import { useService } from '../../services/service-look-up'
import { StreamServices } from '../../services/streams'
import { useAppDispatch, useAppSelector } from '../../store/app-hooks'
import { useLockFn } from '../../timing/useLockFn'
import { useMountedSignal } from '../../timing/useMountedSignal'
import danger from '../channel/DissolveControl.module.css'
import { PageTitle } from '../PageTitle'
import {
  changedBy,
  isRoomPassword,
  type RoomEdits,
  type SubChannelSettingData,
  toRecord,
} from './room-settings'
import { SettingsForm } from './SettingsForm'
import { settingsDots } from './sub-channel-dots'
import { useDeleteRoom, useOwner } from './useDeleteRoom'

const PAGES = [{ key: 'SUB_CHANNEL_INFO', title: '子频道信息', icon: 'child-channel' }] as const

interface SubChannelSettingsProps {
  firstChannelId: number
  subChannelID: number
  onClose: () => void
}

export function SubChannelSettings(props: SubChannelSettingsProps) {
  const { firstChannelId, subChannelID, onClose } = props
  const rooms = useService(ChildChannelServices)
  const streams = useService(StreamServices)
  const dispatch = useAppDispatch()
  const mayDelete = useAppSelector(
    (state) => state.permissionReducer.lv1ChannelPermissionData.delete,
  )
  const owner = useOwner(firstChannelId, subChannelID)
  const remove = useDeleteRoom(firstChannelId, subChannelID)
  const getSignal = useMountedSignal()
  const load = () =>
    replyOf(rooms.getLv2ChannelSettingDialogData(subChannelID)) as Promise<
      ApiEnvelope<SubChannelSettingData> | undefined
    >
  const [data, reload] = useLoaded(load, '网络错误，请稍后再试~')
  const [edits, setEdits] = useState<RoomEdits>({})
  /** The settings that these were made in. */
  const [edited, setEdited] = useState(data)
  if (data !== edited) {
    setEdited(data)
    // What was tried and taken back would undo what others have changed since.
    if (data && edited) setEdits(changedBy(edits, edited, data))
  }
  const [resets, setResets] = useState(0)
  const [topRefusal, setTopRefusal] = useState<string>()
  const [isBusy, setBusy] = useState(false)
  const place = { _pinid: String(owner), _s_pinid: String(subChannelID) }
  useViewDots(subChannelID, place, data)

  const during = async (task: () => Promise<unknown>) => {
    setBusy(true)
    await task()
    setBusy(false)
  }
  const reset = () =>
    during(async () => {
      await reload()
      setEdits({})
      // Fields also hold what they haven't reported.
      setResets(resets + 1)
    })

  const save = useLockFn(async () => {
    if (!data) return
    const { name, password } = toRecord(data, edits)
    if (!name.trim()) return
    const refusal = isRoomPassword(password) ? topRefusal : '口令仅支持6位以内纯数字'
    if (refusal) notify('info', refusal)
    if (refusal !== undefined) return
    await during(async () => {
      // Only all settings can be saved, with what other managers have changed.
      const newest = await newestOf(load())
      if (!newest) return
      const record = toRecord(newest, changedBy(edits, data, newest))
      settingsDots.saved(place, data, record)
      const reply = await rooms.updateSecondChannelInfo({
        firstChannelId: owner,
        secondChannelId: subChannelID,
        ...record,
      })
      // It may have been saved all the same.
      if (!reply) await reload()
      if (reply?.error !== 0) return
      if (edits.notifyStatus !== undefined) {
        const { updateSecondChannelNotifyStatus } = configSlice.actions
        dispatch(updateSecondChannelNotifyStatus({ sid: subChannelID, status: edits.notifyStatus }))
      }
      streams.getStream('UPDATE_ALL').next()
      const listsOthers = edits.roomIds !== undefined || edits.cate2Id !== undefined
      if (listsOthers && readPlace().secondChannelId === subChannelID) {
        streams.getStream('RELOAD_CHANNEL').next(readPlace())
      }
      settingsDots.slowModeSaved(place, edits.slowModeIndex ?? 0)
      if (!getSignal().aborted) onClose()
    })
  })

  async function confirmDeletion() {
    const question = { title: '删除确认', content: '您确定要删除子频道吗? ', isDangerous: true }
    if ((await ask(question, getSignal())) !== 'ok') return
    await during(async () => {
      if ((await remove()) && !getSignal().aborted) onClose()
    })
  }
  return (
    <Dialog
      open
      width={930}
      title={data?.secondChannelName ?? ''}
      titleLeft
      showFooter={false}
      contentNoPadding
      onClose={onClose}
    >
      <DialogPages
        label="子频道设置"
        height={600}
        entries={PAGES}
        current="SUB_CHANNEL_INFO"
        onChoose={() => {}}
        below={
          mayDelete && (
            <button type="button" className={danger.dissolve} onClick={confirmDeletion}>
              删除子频道
            </button>
          )
        }
      >
        <PageTitle isChanged={data !== undefined} onReset={reset} onSave={save}>
          子频道设置
        </PageTitle>
        {data ? (
          <Spin show={isBusy} hasBlack={false}>
            <SettingsForm
              key={resets}
              firstChannelId={owner}
              subChannelId={subChannelID}
              data={data}
              edits={edits}
              onChange={(changed) => setEdits((before) => ({ ...before, ...changed }))}
              onTopRefusal={setTopRefusal}
            />
          </Spin>
        ) : (
          <Spin show hasBlack={false} />
        )}
      </DialogPages>
    </Dialog>
  )
}

type Place = Parameters<typeof settingsDots.shown>[0]

function useViewDots(subChannelId: number, place: Place, data: SubChannelSettingData | undefined) {
  const permissions = useService(PermissionServices)
  const type = data?.secondChannelType
  const report = useEffectEvent(async (shown: number) => {
    settingsDots.shown(place, shown)
    const reply = await permissions.setLv2PermissionData(subChannelId, true, false)
    if (reply?.data?.isOwner) settingsDots.shownToOwner(place, subChannelId, shown)
  })
  useEffect(() => {
    if (type) report(type)
  }, [type])
}
