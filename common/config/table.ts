/**
 * The build's settings: one table for the host, the bridges and the pages. Not every key has a
 * reader in this repository.
 */
export const defaults = {
  APP_ID: 'example.zerva.channel',
  APP_NAME: 'Zerva频道',
  APP_SCHEMES: 'zvchannel',
  EXECUTABLE_NAME: 'ZVChannelClient',
  PUBLIC_PATH: 'https://static.zerva.example/channel-client/',
  MAIN_URL: 'https://www.zerva.example',
  MAIN_PC_URL: 'https://pcapi.zerva.example',
  MOBILE_HOST: 'https://mapi.zerva.example',
  PASSPORT_HOST: 'https://passport.zerva.example',
  LOGIN_SDK_URL: 'https://static.zerva.example/sign-in/sdk.js',
  GROUP_PREFIX: '@TGS#_channelpro',
  TOPIC_PREFIX: '@TOPIC#_channelpro',
  DEBUG: '',
  ENV: 'master',
  RTC_ENV: 'Online',
  SECRET_KEY: 'zvc',
  IM_ENV: '2',
  TIM_PRE_NAME: 'pro',
  TIM_CONSOLE_LEVEL: '4',
  TIM_APP_ID: '1400000000',
  TVK: 'ccn',
  LIVE_TN: 'ctn',
  TN: 'Csrf-Token',
  COOKIE_PRE: 'vrx_',
  KE_FU_ROBOT_HASH_UID: 'zervaservice',
  ZVSUB_URL: 'https://dot.zerva.example/vorn3/1.gif',
  /** Takes the dots of users who take part in an experiment once more. */
  ZVSUB_EXPERIMENT_URL: 'https://dot.zerva.example/vorn3/1.gif',
  /** Takes the reports of those users once more. */
  ACTION_EXPERIMENT_URL: 'https://dot.zerva.example/deliver/vorn2',
  /** Take the heartbeats of streams, in production and elsewhere. */
  HEARTBEAT_URL: 'https://heartbeat.zerva.example/beats',
  HEARTBEAT_TEST_URL: 'https://heartbeat-test.zerva.example/beats',
  VIDEO_URL: 'https://video.zerva.example',
  VEBO_URL: 'https://vebo.zerva.example',
  VEBO_HOST: 'vebo.zerva.example',
  MSG_URL: 'https://msg.zerva.example',
  MSG_H5_URL: 'https://pcapi.zerva.example',
  WEBCONF_URL: 'https://webconf.zerva.example',
  PAY_URL: 'https://pay.zerva.example',
  PASSPORT_URL: 'https://passport.zerva.example',
  ADS_URL: 'https://ads.zerva.example',
  AVATAR_URL: 'https://avatar.zerva.example',
  KE_FU_URL: 'https://kefu.zerva.example/channel/nx/',
  DOMAINS_CONF:
    'https://webconf.zerva.example/resource/channel/outchain/whitelist/web/domains.json',
  H5_ACTIVITES_URL: 'https://www.zerva.example/topic/h5',
  /** Where a local platform stands in for the IM service and the video service; empty elsewhere. */
  WEB_IM_URL: '',
  VOD_UPLOAD_URL: '',
  IM_SDK: 'https://static.zerva.example/im/sdk.js',
  NOTIFY_SWITCH_MODE: 'whiteList',
  NOTIFY_SWITCH_CHANNEL_LIST: '10001,10002,10003,10004',
  UPDATE_URL: 'https://update.zerva.example/zv-channel-client/master/dist',
  /** The name in the certificate that signs installers: updates of anybody else are refused. */
  PUBLISHER_NAME: 'Zerva Network Technology Co., Ltd.',
  UPDATE_TIME: '1 0 17 * * *',
  PC_AUTH_PORT: '49155,49165,49175,49185,49195',
  UPLOAD_DEFAULT_IMG: 'https://static.zerva.example/picture/blank.png',
  TOOL_AUTH_PORT: '50123,50223,50323,50423,50523',
  CAPTCHA_SCRIPT_URL: 'https://static.zerva.example/captcha/v3.js',
  CAPTCHA_V4_SCRIPT_URL: 'https://static.zerva.example/captcha/v4.js',
  CAPTCHA_API_URL: 'https://captcha.zerva.example',
  /** Number of the chat group where users say what they miss. */
  FEEDBACK_GROUP: '600100200',
  /** What only the passport may read is encrypted with it: an RSA key as SPKI in Base64. */
  PASSPORT_PUBLIC_KEY: '',
  /** Signs what the web voice client asks its schedule. Windows learn it from the build alone. */
  VOICE_SCHEDULE_SECRET: '',
}

const application = {
  APP_ID: defaults.APP_ID,
  APP_NAME: defaults.APP_NAME,
  APP_SCHEMES: defaults.APP_SCHEMES,
  EXECUTABLE_NAME: defaults.EXECUTABLE_NAME,
}

/** What differs by operating system; it holds over the defaults. */
export const systems = {
  mac: { ...application, CLIENT_ID: '41', LOGIN_BIZ_TYPE: '48', DOT_CLIENT_TYPE: 'mac' },
  windows: { ...application, CLIENT_ID: '40', LOGIN_BIZ_TYPE: '47', DOT_CLIENT_TYPE: 'windows' },
  linux: { ...application, CLIENT_ID: '42', LOGIN_BIZ_TYPE: '49', DOT_CLIENT_TYPE: 'linux' },
  other: {},
}

export type SystemName = keyof typeof systems
