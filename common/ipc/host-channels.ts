import { type GeneralCalls, type GeneralEvents, type GeneralSends, IPC_EVENT } from './general'
import { type ImCalls, type ImEvents, IPC_IM_EVENT } from './im'
import { INPUT, type InputEvents } from './input'
import { LOGS, type LogCalls, type LogSends } from './logs'
import {
  PAGE_NEEDS,
  type PageNeedCalls,
  type PageNeedEvents,
  type PageNeedSends,
} from './page-needs'
import { LoginEvents, type SignInCalls, type SignInEvents } from './sign-in'
import { TRAY_IPC_EVENTS, type TrayCalls, type TrayEvents } from './tray'
import { UPDATES, type UpdateEvents } from './updates'
import { RTCIpcEvents, type VoiceCalls, type VoiceEvents } from './voice'
import {
  IPC_BASE_WINDOW,
  IPC_WINDOW_EVENT,
  MAIN_WINDOW_EVENT,
  MESSAGE_BOX,
  type WindowCalls,
  type WindowEvents,
  type WindowSends,
} from './window'
import { WINDOW_BUS, type WindowBusCalls, type WindowBusEvents } from './window-bus'

/** Calls of a page that the host answers. */
export interface HostCalls
  extends GeneralCalls,
    WindowCalls,
    WindowBusCalls,
    SignInCalls,
    TrayCalls,
    ImCalls,
    VoiceCalls,
    LogCalls,
    PageNeedCalls {}

/** One-way messages of a page to the host. */
export interface HostSends extends GeneralSends, WindowSends, LogSends, PageNeedSends {}

/** What the host tells one window's page. */
export type HostEvents = GeneralEvents &
  WindowEvents &
  WindowBusEvents &
  SignInEvents &
  TrayEvents &
  ImEvents &
  InputEvents &
  UpdateEvents &
  VoiceEvents &
  PageNeedEvents

const TABLES = [
  IPC_EVENT,
  IPC_WINDOW_EVENT,
  IPC_BASE_WINDOW,
  MESSAGE_BOX,
  MAIN_WINDOW_EVENT,
  WINDOW_BUS,
  LoginEvents,
  TRAY_IPC_EVENTS,
  IPC_IM_EVENT,
  INPUT,
  LOGS,
  PAGE_NEEDS,
  UPDATES,
  RTCIpcEvents,
]

/** Every channel that may cross the border between a page and the host, in either direction. */
export const HOST_CHANNELS: ReadonlySet<string> = new Set(
  TABLES.flatMap((table) => Object.values(table)),
)
