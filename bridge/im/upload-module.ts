import type { MessageJsSdk } from './records/message-js-sdk'

const ERROR_CODE = {
  MESSAGE_VIDEO_UPLOAD_FAIL: { code: 2350, message: '视频上传失败' },
  MESSAGE_FILE_UPLOAD_FAIL: { code: 2400, message: '文件上传失败' },
}

/** The hyphen in its message separates text and code. */
class UploadBizError extends Error {
  constructor({ code, message }: { code: number; message: string }) {
    super(`${message.replaceAll('-', '_')}-${code}`)
  }
}

/**
 * Brings the file of a message to the platform's servers and fills their addresses into the message.
 * The servers for it aren't connected yet, so every upload fails.
 */
export class UploadModule {
  async uploadImage(_message: MessageJsSdk): Promise<void> {
    throw new UploadBizError(ERROR_CODE.MESSAGE_FILE_UPLOAD_FAIL)
  }

  async uploadByCOS(_message: MessageJsSdk): Promise<void> {
    throw new UploadBizError(ERROR_CODE.MESSAGE_VIDEO_UPLOAD_FAIL)
  }
}
