import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'
import { showRoomSettings } from '../channels/rooms/room-dialogs'
import { InteractServices } from '../services/dialog-bus/interact-services'
import { getSingleInstance } from '../services/service-look-up'
import { getStore } from '../store/app-store'

interface Room {
  firstChannelId: number
  secondChannelId: number
}

/** Shows something above the page until it closes itself. */
function show(draw: (close: () => void) => ReactNode): void {
  const place = document.createElement('div')
  document.body.append(place)
  const root = createRoot(place)
  const close = () => {
    root.unmount()
    place.remove()
  }
  root.render(<Provider store={getStore()}>{draw(close)}</Provider>)
}

/** What no control opens. */
const views = {
  async VoideChannelManage(room: Room) {
    const { VoideChannelManage } = await import('../voice-room/greeting/VoideChannelManage')
    show((close) => <VoideChannelManage {...room} showSetting={close} />)
  },
  async voiceActiveBar(room: Room) {
    const { VoiceActiveBar } = await import('../voice-room/status-bar/VoiceActiveBar')
    show((close) => (
      <div style={{ position: 'fixed', right: 16, bottom: 16 }}>
        <VoiceActiveBar {...room} isVoiceChannel resetVoiceChannel={close} />
      </div>
    ))
  },
  /** Rooms of posts have no row. */
  roomSettings: ({ secondChannelId }: Room) => showRoomSettings(secondChannelId),
  postRoomSettings: () =>
    getSingleInstance(InteractServices).emit('SHOW_DIALOG', 'DIALOG_POST_SUB_CHANNEL_SETTINGS'),
}

/** Lets the console of a page that was opened for debugging open them by their names. */
export function publishViews(): void {
  Object.assign(globalThis, { __views: views })
}
