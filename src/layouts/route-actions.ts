import { useEffect } from 'react'
import type { RouteAction } from '#common/ipc/window-bus'
import { URL_SOURCE } from '#common/url-source'
import { RouteService } from '../channels/entering/route-service'
import { notify } from '../components/ToastHost/notify'
import { getBridge } from '../services/bridge'
import { InteractServices } from '../services/dialog-bus/interact-services'
import { getSingleInstance } from '../services/service-look-up'
import { LoginService } from '../signin/login-service'
import { getStore } from '../store/app-store'
import { voiceChannelControlPanelSlice } from '../voice/voice-connection'
import { titleBarSlice } from '../window/title-bar'

const { windowBroadcast } = getBridge('mainWindow')

/** Goes where the host sends the page: links, notices and the tray lead there. */
export function useRouteActions() {
  useEffect(() => {
    const { off } = windowBroadcast.on('onRouteAction', ({ payload }) => follow(payload))
    return off
  }, [])
}

let isSigningIn = false

async function signIn() {
  if (isSigningIn) return
  isSigningIn = true
  try {
    await getSingleInstance(LoginService).showLogin()
  } finally {
    isSigningIn = false
  }
}

function follow(action: RouteAction) {
  const { dispatch } = getStore()
  switch (action.type) {
    case 'openSetting': {
      const { settingContentType: settingContentKey } = action.payload
      dispatch(titleBarSlice.actions.toggleSetting({ isSetting: true, settingContentKey }))
      break
    }
    case 'gotoChannel':
      goToChannel(action.payload, URL_SOURCE.PC客户端顶部标题栏)
      break
    case 'gotoChannelFromShare': {
      const { fid, sid } = action.payload
      if (fid && sid) {
        const connect = { fid, sid, showConfirm: true }
        dispatch(voiceChannelControlPanelSlice.actions.setAutoConnect(connect))
      }
      goToChannel(action.payload, URL_SOURCE.站外分享链接唤起)
      break
    }
    case 'openLogin':
      signIn()
      break
  }
}

function goToChannel({ fid, sid }: { fid?: number; sid?: number }, source: number) {
  if (!fid) return
  const [path] = location.hash.slice(1).split('?')
  if (sid && path === `/channel/${fid}/${sid}`) {
    notify('info', '已在当前频道')
    return
  }
  const dialogs = getSingleInstance(InteractServices)
  dialogs.emit('DESTORY_ALL')
  dialogs.emit('UNCOVER_ROOM')
  getSingleInstance(RouteService).jumpToChannel(fid, sid, source)
}
