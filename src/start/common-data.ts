import { shallowEqual } from 'react-redux'
import { useAppSelector } from '../store/app-hooks'
import type { RootState } from './create-store'

const selectCommonData = ({ common }: RootState) => ({
  forbidVoiceStatus: common.forbid.forbidVoiceStatus,
  forbidVoiceDialogVisible: common.forbid.forbidVoiceDialogVisible,
  forbidVoiceName: common.forbid.forbidVoiceName,
  forbidVoiceHashUid: common.forbid.forbidVoiceHashUid,
  memberListStatus: common.memberList.memberListStatus,
  secondChannelId: common.channel.secondChannelId,
  routeFirstChannelId: common.channel.firstChannelId,
  TIMReady: common.config.TIMReady,
  cacheUserProp: common.channel.cacheUserProp,
  firstChannelConfig: common.config.firstChannelConfig,
  secondChannelConfig: common.config.secondChannelConfig,
  resizeConfig: common.config.resizeConfig,
})

type CommonData = ReturnType<typeof selectCommonData>

/**
 * What most views read of where the user is; with a key that value, or null while it is absent.
 * @planned
 */
export function useCommonData(): CommonData
export function useCommonData<Key extends keyof CommonData>(
  key: Key,
): NonNullable<CommonData[Key]> | null
export function useCommonData(key?: keyof CommonData) {
  return useAppSelector((state) => {
    const data = selectCommonData(state)
    return key === undefined ? data : (data[key] ?? null)
  }, shallowEqual)
}
