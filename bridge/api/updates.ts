import { IPC_EVENT } from '#common/ipc/general'
import { listen } from '../host-link'

export function checkUpdate() {
  console.log('开始检查更新')
  hostChannel.send(IPC_EVENT.CHECK_UPDATE)
}

export function updateListener() {
  listen(IPC_EVENT.UPDATE_AVAILABLE, () => {
    console.log('有新版本,提示用户开始更新')
    hostChannel.send(IPC_EVENT.DOWN_LOAD_UPDATE)
  })
  listen(IPC_EVENT.UPDATE_DOWN_LOADING, () => console.log('下载中'))
  listen(IPC_EVENT.UPDATE_NOT_AVAILABLE, () => console.log('暂无新版本可更新'))
  listen(IPC_EVENT.CHECKING_UPDATE, () => console.log('检查更新中'))
  listen(IPC_EVENT.CHECK_UPDATE_ERROR, () => console.log('检查异常'))
}
