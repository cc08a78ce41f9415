import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import type { ReactZoomPanPinchRef } from 'react-zoom-pan-pinch'
import { holdFocus } from '../../components/hold-focus'
import { Icon, type IconType } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { notify } from '../../components/ToastHost/notify'
import { savePicture } from '../../files/save-picture'
import { useService } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import type { BannerButton } from '../image-preview'
import styles from './ImagePreview.module.css'
import { ImagePreviewServices } from './image-preview-services'
import { Photo } from './Photo'

/** How a picture is looked at. */
interface View {
  scale: number
  rotation: number
}

const FIRST_VIEW: View = { scale: 1, rotation: 0 }

/** Shows the pictures of a list in the whole window, one at a time. */
export function ImagePreview() {
  const { visible, dataSource, photoIndex } = useAppSelector(
    ({ imagePreviewStore }) => imagePreviewStore,
  )
  const previews = useService(ImagePreviewServices)
  const isEmpty = visible && dataSource.length === 0
  useEffect(() => {
    if (!isEmpty) return
    notify('warning', '暂时没有可预览的图片')
    previews.hideImagePreview()
  }, [isEmpty, previews])
  return visible && dataSource[photoIndex] ? <Viewer /> : null
}

function Viewer() {
  const { dataSource, photoIndex, customBannerRight } = useAppSelector(
    ({ imagePreviewStore }) => imagePreviewStore,
  )
  const previews = useService(ImagePreviewServices)
  const [views, setViews] = useState<Record<string, View>>({})
  const [areBarsShown, setBarsShown] = useState(true)
  const zoom = useRef<ReactZoomPanPinchRef>(null)
  const dialog = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const giveBack = holdFocus(dialog.current)
    // Tab would lead to what is covered, where no key closes the viewer.
    const covered = document.getElementById('page')
    covered?.toggleAttribute('inert', true)
    return () => {
      covered?.toggleAttribute('inert', false)
      giveBack()
    }
  }, [])
  const picture = dataSource[photoIndex]
  if (!picture) return null

  const { key, src, name } = picture
  const view = views[key] ?? FIRST_VIEW
  const change = (changes: Partial<View>) =>
    setViews((all) => ({ ...all, [key]: { ...FIRST_VIEW, ...all[key], ...changes } }))
  const close = () => previews.hideImagePreview()
  const step = (by: 1 | -1) => {
    if (dataSource[photoIndex + by]) previews.update({ photoIndex: photoIndex + by })
  }
  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (key === 'ArrowLeft') step(-1)
    else if (key === 'ArrowRight') step(1)
    else if (key === 'Escape') close()
  }
  const drawStep = (by: 1 | -1, label: string, icon: IconType) => (
    <IconButton
      label={label}
      data-hint-placement={by < 0 ? 'right' : 'left'}
      className={`${styles.step} ${by < 0 ? styles.previous : styles.next}`}
      onClick={() => {
        change({ scale: 1 })
        zoom.current?.centerView(1, 0)
        step(by)
      }}
    >
      {dataSource[photoIndex + by] && <Icon type={icon} size={72} />}
    </IconButton>
  )
  const tools: Record<BannerButton, [IconType, string, () => void]> = {
    leftTurn: ['image-rotate-left', '向左旋转', () => change({ rotation: view.rotation - 90 })],
    rightTurn: ['image-rotate-right', '向右旋转', () => change({ rotation: view.rotation + 90 })],
    download: ['image-download', '保存图片', () => savePicture(src, name)],
    close: ['image-close', '关闭', close],
  }
  return createPortal(
    <div
      ref={dialog}
      role="dialog"
      aria-modal
      aria-label="查看图片"
      tabIndex={-1}
      className={styles.viewer}
      onKeyDown={onKeyDown}
    >
      <Photo
        key={key}
        ref={zoom}
        picture={picture}
        {...view}
        onScale={(scale) => change({ scale })}
        onClick={() => {
          setBarsShown(!areBarsShown)
          // A button that is hidden hears no keys.
          dialog.current?.focus()
        }}
        onClose={close}
      />
      <div className={styles.bars} data-shown={areBarsShown}>
        {drawStep(-1, '上一张', 'image-left')}
        {drawStep(1, '下一张', 'image-right')}
        <div className={styles.toolbar}>
          {(customBannerRight || []).map((name) => {
            const [icon, label, act] = tools[name]
            return (
              <IconButton key={name} label={label} className={styles.tool ?? ''} onClick={act}>
                <Icon type={icon} size={24} />
              </IconButton>
            )
          })}
        </div>
        <output className={styles.scale}>{Math.round(100 * view.scale)}%</output>
      </div>
    </div>,
    document.body,
  )
}
