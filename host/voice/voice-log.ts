import { createLogger } from '../logs/logger'

export const voiceLog = createLogger({ logCategory: 'ZvRTCBiz' })
