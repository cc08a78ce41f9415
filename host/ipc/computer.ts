/*
 * Registers the handlers through which a page asks about the device, opens the log folder and
 * starts a download. Each one passes the call on to a helper and keeps no state.
 */
import { shell } from 'electron'
import { IPC_EVENT } from '#common/ipc/general'
import { getDeviceID } from '../device/device-id'
import { sharedConfig } from '../device/shared-config'
import { getCommonArch, getOSInfo } from '../device/system-info'
import { downloadFileAndOpen } from '../files/download-file'
import { getBizLogBaseDataPath } from '../store/data-folders'
import { answer } from './answer'

export function answerComputerCalls() {
  answer(IPC_EVENT.GET_IS_ADMIN_MODE, () => sharedConfig.isAdmin)
  answer(IPC_EVENT.GET_DEVICE_ID, () => getDeviceID())
  answer(IPC_EVENT.GET_OS_ARCH, () => getCommonArch())
  answer(IPC_EVENT.GET_OS_INFO, () => getOSInfo())
  answer(IPC_EVENT.OPEN_LOG_FOLDER, async () => {
    // openPath reports failure through the text it resolves with and does not reject, so the text
    // is thrown to make the call fail.
    const failure = await shell.openPath(getBizLogBaseDataPath())
    if (failure) throw new Error(failure)
  })
  // The promise is dropped, so the answer goes out before the download has ended.
  answer(IPC_EVENT.DOWNLOAD_FILE, (_caller, file) => void downloadFileAndOpen(file))
}
