export const VOICE = { RTC_EVENT_BUS: 'RTC_EVENT_BUS' } as const

export interface VoiceEvents {
  [VOICE.RTC_EVENT_BUS]: { eventName: string; payload: unknown }
}
