import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { PopupMenu } from '../../components/PopupMenu/PopupMenu'
import { normalizeForHuman } from '../../settings/hotkeys/for-human'
import { takeScreenshot } from '../../settings/hotkeys/screenshot'
import { usePcSettingStore } from '../../settings/pc-setting'
import styles from './ContentEditor.module.css'
import { useToggle } from './useToggle'

/** Takes a picture of the screen, which comes back as `screenshotSuccess`. */
export function ScreenshotButton() {
  const keys = usePcSettingStore('screenshot_keys') ?? []
  const menu = useToggle()
  const hint = keys.length > 0 ? `按 ${normalizeForHuman(keys.join('+'))} 截图` : '尚未设置'
  return (
    <>
      <IconButton
        label="截图"
        data-hint={hint}
        data-hint-delay={300}
        onClick={() => takeScreenshot(1)}
      >
        <Icon type="screenshot" size={20} />
      </IconButton>
      <IconButton
        ref={menu.button}
        label="更多截图方式"
        className={styles.arrow}
        aria-expanded={menu.at !== undefined}
        onClick={menu.toggle}
      >
        <Icon type="arrow-down" size={12} />
      </IconButton>
      {menu.at && (
        <PopupMenu
          at={menu.at}
          button={menu.button}
          label="更多截图方式"
          entries={[{ key: 'hidden', label: '隐藏当前窗口截图', onClick: () => takeScreenshot(2) }]}
          onClose={menu.close}
        />
      )}
    </>
  )
}
