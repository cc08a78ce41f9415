import { useEffect } from 'react'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { useAppDispatch, useAppSelector } from '../store/app-hooks'
import { selectVoiceChannelControl } from '../voice/voice-connection'
import { titleBarSlice, useTitleBarState } from '../window/title-bar'
import styles from './LeftAside.module.css'

const { updateHotKeyTipsShow } = titleBarSlice.actions

/** A voice room asks for it when the key to speak may not be heard. */
export function HotKeyTip() {
  const isShown = useTitleBarState('hotKeyTipsShow')
  const isIdle = useAppSelector(
    (state) => selectVoiceChannelControl(state, 'connectStatus') === 'idle',
  )
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (isIdle) dispatch(updateHotKeyTipsShow(false))
  }, [isIdle, dispatch])
  if (!isShown) return null
  return (
    <div role="status" className={styles.tip}>
      <Icon type="tips" size={16} />
      <span>
        当前为按键说话，若遇到无法使用的情况，建议以管理员身份启动
        {hostChannel.environment.config.APP_NAME}
      </span>
      <IconButton
        label="关闭"
        className={styles.close ?? ''}
        onClick={() => dispatch(updateHotKeyTipsShow(false))}
      >
        <Icon type="close" size={14} />
      </IconButton>
    </div>
  )
}
