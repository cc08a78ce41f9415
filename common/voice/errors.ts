/** What the voice library reports. `err_info` is shown to people. */
export const ZvrtcDefine = {
  ErrorCode: {
    ERR_WEBSOCK_INIT_FAILED: {
      err_code: 1,
      err_msg: 'WEBSOCK_INIT_FAILED',
      err_info: 'SDK初始化失败',
    },
    ERR_DEVICE_NOT_FOUND: { err_code: 2, err_msg: 'DEVICE_NOT_FOUND', err_info: 'SDK初始化失败' },
    ERR_GET_SCHEDULE_RESULT_FAILED: {
      err_code: 3,
      err_msg: 'GET_SCHEDULE_RESULT_FAILED',
      err_info: 'SDK初始化失败',
    },
    ERR_JOIN_CHANNEL_FAILED: {
      err_code: 4,
      err_msg: 'JOIN_CHANNEL_FAILED',
      err_info: '加入频道失败',
    },
    ERR_GET_USER_MEDIA_FAILED: {
      err_code: 5,
      err_msg: 'GET_USER_MEDIA_FAILED',
      err_info: 'SDK获取设备权限失败',
    },
    ERR_PUBLISH_STREAM_FAILED: {
      err_code: 6,
      err_msg: 'PUBLISH_STREAM_FAILED',
      err_info: 'SDK发布流失败',
    },
    ERR_SUBSCRIBE_STREAM_FAILED: {
      err_code: 7,
      err_msg: 'SUBSCRIBE_STREAM_FAILED',
      err_info: 'SDK订阅流失败',
    },
    ERR_INVALID_PARAM: { err_code: 8, err_msg: 'INVALID_PARAM', err_info: 'SDK初始化参数错误' },
    ERR_CREATE_OFFER_FAILED: {
      err_code: 9,
      err_msg: 'CREATE_OFFER_FAILED',
      err_info: 'SDK创建流错误',
    },
    /** The native engine puts the server's JSON answer into `err_msg`. */
    ERR_JOIN_CHANNLE_SERVER_FAILED: { err_code: 10021, err_msg: '', err_info: '服务端返回失败' },
  },
  SendDelayStatus: {
    TRY_CONNECTING: -2,
    CAN_NOT_GET_DELAY: -1,
    NORMAL_DELAY: 0,
    IN_CONNECTING: 1,
  },
  ReceiveDelayStatus: { CAN_NOT_GET_DELAY: -1, NORMAL_DELAY: 0 },
  Broadcast_Type: {
    BROADCAST_ROLE_CHANGLE: 0,
    BROADCAST_NET_STATE: 1,
    BROADCAST_MUTE_AUDIO: 2,
    BROADCAST_REMOTE_CONTROL_START: 3,
    BROADCAST_REMOTE_CONTROL_OPTION: 4,
    BROADCAST_REMOTE_CONTROL_END: 5,
  },
} as const

export interface VoiceError {
  err_code: number
  err_msg: string
  err_info: string
}

export const ZV_RTC_SDK_ERROR_CODE = ZvrtcDefine.ErrorCode
export const ZV_RTC_SDK_SENDER_DELAY_STATUS = ZvrtcDefine.SendDelayStatus

/** What goes wrong on the page's side of a voice connection. */
export const ZV_RTC_CLIENT_ERROR_CODE = {
  ERR_CLIENT_INIT_FAILED: { err_code: 100000, err_msg: 'CLIENT_INIT_FAILED' },
  ERR_JOIN_CHANNEL_FAILED: { err_code: 100001, err_msg: 'JOIN_CHANNEL_FAILED' },
  ERR_AUDIOINPUT_NOT_FOUND: { err_code: 100002, err_msg: 'AUDIOINPUT_NOT_FOUND' },
  ERR_PUBLISH_STREAM_FAILED: { err_code: 100003, err_msg: 'PUBLISH_STREAM_FAILED' },
  ERR_STREAM_INIT_FAILED: { err_code: 100004, err_msg: 'STREAM_INIT_FAILED' },
} as const
