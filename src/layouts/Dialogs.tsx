import { Children, type ReactNode, useEffect } from 'react'
import { ChannelHotModal } from '../activities/ChannelHotModal'
import { CommonIframeWrapper } from '../activities/CommonIframeWrapper'
import { InfoCollectionIframe } from '../activities/InfoCollectionIframe'
import { ModalPublishLottery } from '../activities/lotteries/ModalPublishLottery'
import { ModalGuildAuction } from '../activities/ModalGuildAuction'
import { TeamPlayPanelPop } from '../activities/TeamPlayPanelPop'
import { ToDoDialogs } from '../activities/to-do/ToDoDialogs'
import { ErrorBoundary } from '../components/ErrorBoundary'
import { notify } from '../components/ToastHost/notify'
import { ChannelManage } from '../management/channel/ChannelManage'
import { ExitChannelConfirm } from '../management/ExitChannelConfirm'
import {
  AddIdentityGroupMemberModal,
  ModalAddUserByFans,
  ModalSubChannelSelector,
} from '../management/identity-groups/GroupDialogs'
import { SubChannelAdminSettingModal } from '../management/identity-groups/SubChannelAdminSettingModal'
import { ChannelNotifySettingModal } from '../management/me/ChannelNotifySettingModal'
import { ModalEditNickName } from '../management/me/ModalEditNickName'
import { ContentSourceSelectModal } from '../management/pickers/ContentSourceSelectModal'
import { IdentityGroupSelectModal } from '../management/pickers/IdentityGroupSelectModal'
import { CreateSubChannelModal } from '../management/sub-channels/CreateSubChannelModal'
import { DeleteGroupConfirm } from '../management/sub-channels/DeleteGroupConfirm'
import { DeleteSubChannelConfirm } from '../management/sub-channels/DeleteSubChannelConfirm'
import { ModalEditGroupName } from '../management/sub-channels/ModalEditGroupName'
import { ModalPostSubChannelSettings } from '../management/sub-channels/ModalPostSubChannelSettings'
import { SubChannelSettingModal } from '../management/sub-channels/SubChannelSettingModal'
import { ForbidVoiceHost } from '../members/bans/ForbidVoiceHost'
import { ModalMuteConfirm } from '../members/bans/ModalMuteConfirm'
import { RightMenu } from '../members/RightMenu'
import { UserCard } from '../members/UserCard'
import { MoreOperationPanel } from '../messages/actions/MoreOperationPanel'
import { EmojiModal } from '../messages/reactions/EmojiModal'
import { EmojiReactionFloatPanel } from '../messages/reactions/EmojiReactionFloatPanel'
import { ReportMessageModal } from '../messages/report/ReportMessageModal'
import { InteractServices } from '../services/dialog-bus/interact-services'
import { useService } from '../services/service-look-up'
import { ModalSetting } from '../settings/dialog/ModalSetting'

/** Every dialog and popup of the main window. Each stays hidden until it is asked for. */
export function Dialogs() {
  const bus = useService(InteractServices)
  // Effects of what stands in here have run before.
  useEffect(() => bus.dialogsAreMounted(), [bus])
  return (
    <Apart>
      <ModalSetting />
      <ExitChannelConfirm />
      <ChannelManage />
      <ModalEditNickName />
      <ChannelNotifySettingModal />
      <AddIdentityGroupMemberModal />
      <ModalAddUserByFans />
      <ModalSubChannelSelector />
      <SubChannelAdminSettingModal />
      <SubChannelSettingModal />
      <CreateSubChannelModal />
      <ModalPostSubChannelSettings />
      <ModalEditGroupName />
      <DeleteGroupConfirm />
      <DeleteSubChannelConfirm />
      <ContentSourceSelectModal />
      <IdentityGroupSelectModal />
      <UserCard />
      <RightMenu />
      <ForbidVoiceHost />
      <ModalMuteConfirm />
      <CommonIframeWrapper />
      <TeamPlayPanelPop />
      <ChannelHotModal />
      <ModalGuildAuction />
      <InfoCollectionIframe />
      <ModalPublishLottery />
      <MoreOperationPanel />
      <EmojiReactionFloatPanel />
      <EmojiModal />
      <ReportMessageModal />
      <ToDoDialogs />
    </Apart>
  )
}

/** One that fails takes nothing else away, and can be opened again. */
const Apart = ({ children }: { children: ReactNode }) =>
  Children.map(children, (dialog) => (
    <ErrorBoundary isRestarting fallback={<FailureNotice />}>
      {dialog}
    </ErrorBoundary>
  ))

function FailureNotice() {
  useEffect(() => void notify('error', '内容显示出错，请重试'), [])
  return null
}
