import { difference } from 'es-toolkit'
import { useState } from 'react'
import { change, rowsOf } from '../../channels/channel-api'
import { CommonServices } from '../../channels/common-services'
import { useSecondChannelInfoByID } from '../../channels/rooms/sub-channels'
import { useLoaded } from '../../channels/useLoaded'
import { UserServices } from '../../channels/user-services'
import { Dialog } from '../../components/Dialog/Dialog'
import { Spin } from '../../components/Spin/Spin'
import { notify } from '../../components/ToastHost/notify'
import { InteractServices } from '../../services/dialog-bus/interact-services'
import { useService } from '../../services/service-look-up'
import { descaledChar } from '../../text/entities'
import { type Candidate, idOf } from '../pickers/candidate'
import { ModalAddUser } from '../pickers/ModalAddUser'
import picker from '../pickers/ModalAddUser.module.css'

const MOST = 100
const PAGE = 20

interface SubChannelAdminDialogProps {
  firstChannelId: number
  subChannelId: number
  identityGroupId: string
  onClose: () => void
}

export function SubChannelAdminDialog(props: SubChannelAdminDialogProps) {
  const { firstChannelId, subChannelId, identityGroupId, onClose } = props
  const users = useService(UserServices)
  const common = useService(CommonServices)
  const bus = useService(InteractServices)
  const { secondChannelName = '' } = useSecondChannelInfoByID(subChannelId) ?? {}
  const [loaded] = useLoaded(() =>
    users.getSubChannelManageList(firstChannelId, identityGroupId, 1, MOST),
  )
  const current = loaded?.records
  const [chosen, setChosen] = useState<Candidate[]>()

  async function save() {
    if (!current) return
    const [before, after] = [current.map(idOf), (chosen ?? current).map(idOf)]
    const send = async (path: string, members: string[]) => {
      if (members.length === 0) return true
      const fields = { firstChannelId, identityGroupId, memberList: JSON.stringify(members) }
      const reply = await change(`identityGroup/member/${path}`, fields, { failure: '请求失败' })
      return reply?.error === 0
    }
    const outcomes = await Promise.all([
      send('add', difference(after, before)),
      send('remove', difference(before, after)),
    ])
    if (outcomes.every(Boolean)) notify('success', '修改成功')
    // Half of it may have been done.
    if (outcomes.some(Boolean)) bus.emit('DIALOG_ADDUSER_CHANGE')
  }
  return (
    <Dialog
      open
      width={510}
      title={`「${descaledChar(secondChannelName)}」管理员设置`}
      okText="确定"
      cancelText="取消"
      okBtnDisabled={!current}
      onOk={() => void save()}
      onClose={onClose}
    >
      {current ? (
        <ModalAddUser
          defaultValues={current}
          onChange={setChosen}
          onSearch={(text) =>
            rowsOf(users.searchMenbersList(firstChannelId, undefined, text)).then(
              common.rememberMembers,
            )
          }
          onScroll={(page) =>
            rowsOf(users.getSubChannelGroupList(firstChannelId, page, PAGE)).then(
              common.rememberMembers,
            )
          }
        />
      ) : (
        <Spin show hasBlack={false} emptyClassName={picker.candidates} />
      )}
    </Dialog>
  )
}
