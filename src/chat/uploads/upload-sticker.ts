import { modalConfirm } from '../../components/ConfirmDialog/modal-confirm'
import { notify } from '../../components/ToastHost/notify'
import { getSingleInstance } from '../../services/service-look-up'
import { StickerServices } from '../stickers/sticker-services'
import { chooseFiles } from './choose-files'
import { compressBySize } from './compress'
import { findStickerFault, LOCAL_FACE_UPLOAD_CONFIG } from './file-checks'

const LONGEST = 600
/** Smaller files aren't worth the loss. */
const SMALL = 3 * 1024

/** Says what went wrong, until the user has read it. */
export const explain = (content: string) =>
  modalConfirm({ title: '提示', content, okText: '我知道了', noCancel: true })

/** Adds a picture of this computer to the user's stickers. */
export async function uploadSticker(
  whileBusy: (work: () => Promise<unknown>) => Promise<void>,
): Promise<void> {
  const files = await chooseFiles(LOCAL_FACE_UPLOAD_CONFIG)
  if (!files) return
  const fault = findStickerFault(files)
  const [chosen] = files
  if (fault || !chosen) {
    explain(fault)
    return
  }
  await whileBusy(async () => {
    const file = await prepare(chosen).catch(() => undefined)
    const refusal = file
      ? await getSingleInstance(StickerServices).addCollectEmoticon(file)
      : LOCAL_FACE_UPLOAD_CONFIG.acceptDesc
    if (refusal) explain(refusal)
    else notify('success', '添加表情成功')
  })
}

const prepare = async (file: File) =>
  file.type === 'image/gif' || file.size < SMALL ? file : compressBySize(file, LONGEST)
