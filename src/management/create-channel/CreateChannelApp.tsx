import { useState } from 'react'
import { Navigate, Route, Routes } from 'react-router'
import { DialogLayout } from '../../subwindow/DialogLayout'
import { useSubWindowInitialParams, useSubWindowState } from '../../subwindow/subWindowStore'
import { BindPhoneNumber } from './BindPhoneNumber'
import { CreateBaseInfo } from './CreateBaseInfo'
import { CreateChannelStoreContext, type NewChannel } from './new-channel'
import { SelectTemplate } from './SelectTemplate'
import { suggestName } from './suggested-name'

export default function CreateChannelApp() {
  const { isNeedBindPhone, nickname } = useSubWindowInitialParams()
  // The window is made, with its page, before anybody asks for it.
  const { isOpenedOrInFrontend: isShown } = useSubWindowState()
  return (
    isShown && (
      <Wizard needsPhone={isNeedBindPhone === true} name={suggestName(String(nickname ?? ''))} />
    )
  )
}

function Wizard({ needsPhone, name }: { needsPhone: boolean; name: string }) {
  const [channel, setChannel] = useState<NewChannel>({
    defaultChannelName: name,
    channelName: name,
    channelAvatarUrl: '',
    channelBannerUrl: '',
    templateId: 0,
    isInitial: name !== '',
  })
  const update = (changes: Partial<NewChannel>) =>
    setChannel((before) => ({ ...before, ...changes }))
  const start = needsPhone ? '/bindPhoneNumber?from=createChannel' : '/baseInfo'
  return (
    <CreateChannelStoreContext value={[channel, update]}>
      <Routes>
        <Route element={<DialogLayout />}>
          <Route path="/baseInfo" element={<CreateBaseInfo />} />
          <Route path="/selectTemplate" element={<SelectTemplate />} />
          <Route path="/bindPhoneNumber" element={<BindPhoneNumber />} />
          <Route path="*" element={<Navigate replace to={start} />} />
        </Route>
      </Routes>
    </CreateChannelStoreContext>
  )
}
