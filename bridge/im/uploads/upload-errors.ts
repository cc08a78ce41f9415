export const ERROR_CODE = {
  MESSAGE_IMAGE_SELECT_FILE_FIRST: { code: 2251, message: '请先选择一个图片' },
  MESSAGE_VIDEO_UPLOAD_FAIL: { code: 2350, message: '视频上传失败' },
  MESSAGE_FILE_UPLOAD_FAIL: { code: 2400, message: '文件上传失败' },
}

/** The hyphen in its message separates text and code. */
export class UploadBizError extends Error {
  constructor({ code, message }: { code: number; message: string }, cause?: unknown) {
    super(`${message.replaceAll('-', '_')}-${code}`, { cause })
  }
}
