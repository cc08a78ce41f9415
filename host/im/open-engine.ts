/*
 * Starts the IM engine and takes it down again. `openEngine` initialises the SDK, creates an
 * instance with its plugin and attaches the listeners before it hands the parts to the driver.
 * When a step after `InitSDK` fails, `CleanSDK` undoes the start, so that a later attempt can
 * begin anew.
 */
import {
  type ImEngine,
  type ImInstance,
  type ImMessageManager,
  ZvSdkImLogLevel,
} from '#common/engines/im'
import { getDeviceID } from '../device/device-id'
import { getImInitPath, getSDKLogPath } from '../store/engine-folders'
import { imLog } from './im-log'
import { DuViZODCallback } from './listeners/connection'
import { ZVIMGroupListenerImp } from './listeners/groups'
import { ZVIMAdvancedMsgListenerImp } from './listeners/messages'
import { ZvImSimpleListenerImp } from './listeners/simple-messages'
import { ZVIMMiscPluginImp } from './misc-plugin'
import type { SendToPage } from './send-to-page'

type Manager = ImEngine['ZVIMManager']

export interface EngineOptions {
  SDKAppID: number
  env: number
}

export interface OpenEngine {
  instance: ImInstance
  messageMgr: ImMessageManager
  connection: DuViZODCallback
}

/** Throws where the engine gives no working instance, and leaves it as it was before. */
export function openEngine(
  manager: Manager,
  { SDKAppID, env }: EngineOptions,
  send: SendToPage,
  onSignedOut: () => void,
): OpenEngine {
  const log = imLog.engine
  log.info('开始初始化')
  // Stands outside the try: if it throws, there is no instance to destroy, and the error goes
  // straight to the caller.
  manager.InitSDK({
    initPath: getImInitPath(),
    env,
    deviceId: getDeviceID(),
    logLevel: ZvSdkImLogLevel.ZVIM_LOG_INFO,
    logPath: getSDKLogPath('im'),
  })
  // Declared out here for the catch, which destroys the instance if a later step failed; it is
  // still undefined if `CreateInstance` threw.
  let instance: ImInstance | undefined
  try {
    const plugin = new ZVIMMiscPluginImp()
    log.info('开始初始化 - new IMMiscPlugin')
    instance = manager.CreateInstance(SDKAppID, plugin)
    log.info('开始初始化 - new ins')
    if (!instance) throw new Error('开始初始化 - 获取消息管理器失败2')
    const messageMgr = instance.GetMessageManager()
    log.info('开始初始化 - get messageMgr')
    if (!messageMgr) throw new Error('开始初始化 - 获取消息管理器失败')

    // The one listener that is returned, because the driver reads its `comeback`.
    const connection = new DuViZODCallback(send, onSignedOut)
    instance.AddSDKListener(connection)
    instance.AddSimpleMsgListener(new ZvImSimpleListenerImp())
    instance.AddGroupListener(new ZVIMGroupListenerImp(send))
    log.info('开始初始化 - new msg listener')
    messageMgr.AddAdvancedMsgListener(new ZVIMAdvancedMsgListenerImp(send))
    log.info('开始初始化 - add msg listener')
    return { instance, messageMgr, connection }
  } catch (error) {
    log.error('初始化失败', error)
    CleanSDK(manager, instance)
    // Leaves the driver without an engine, so its next `create` or `login` tries again.
    throw error
  }
}

/**
 * An engine error ends in the log, so `openEngine` can still rethrow the first cause.
 */
export function CleanSDK(manager: Manager, instance: ImInstance | undefined) {
  try {
    if (instance) {
      imLog.user.info('删除实例')
      manager.DestroyInstance(instance)
    }
    manager.UninitSDK()
    imLog.user.info('删除sdk')
  } catch (error) {
    imLog.user.error('删除sdk', error)
  }
}
