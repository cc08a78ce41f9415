import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { toast } from 'react-toastify/unstyled'
import {
  type ReactZoomPanPinchRef,
  TransformComponent,
  TransformWrapper,
} from 'react-zoom-pan-pinch'
import { Icon, type IconType } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { Spinner } from '../../components/Spinner/Spinner'
import { downloadImage } from '../../files/save-picture'
import { useService } from '../../services/service-look-up'
import { useAppSelector } from '../../store/app-hooks'
import type { PreviewPicture } from '../image-preview'
import { toPngAddress } from '../media/picture-address'
import styles from './ImagePreview.module.css'
import { ImagePreviewServices } from './image-preview-services'

const SMALLEST = 0.1
const LARGEST = 10
const MOST_RETRIES = 3

/** The library's own styles come later than those of a class. */
const WHOLE = { width: '100vw', height: '100vh' }

/** Shows the pictures of a list in the whole window, one at a time. */
export function ImagePreview() {
  const { visible, dataSource, photoIndex, customBannerRight } = useAppSelector(
    ({ imagePreviewStore }) => imagePreviewStore,
  )
  const previews = useService(ImagePreviewServices)
  const isEmpty = visible && dataSource.length === 0
  useEffect(() => {
    if (!isEmpty) return
    toast.warning('暂时没有可预览的图片')
    previews.hideImagePreview()
  }, [isEmpty, previews])
  const picture = dataSource[photoIndex]
  if (!visible || !picture) return null
  return (
    <Viewer
      key={picture.key}
      picture={picture}
      buttons={customBannerRight || []}
      hasPrevious={photoIndex > 0}
      hasNext={photoIndex < dataSource.length - 1}
      onStep={(step) => {
        const target = photoIndex + step
        if (dataSource[target]) previews.update({ photoIndex: target })
      }}
      onClose={() => previews.hideImagePreview()}
    />
  )
}

interface ViewerProps {
  picture: PreviewPicture
  buttons: ('leftTurn' | 'rightTurn' | 'download' | 'close')[]
  hasPrevious: boolean
  hasNext: boolean
  onStep: (step: 1 | -1) => void
  onClose: () => void
}

function Viewer({ picture, buttons, hasPrevious, hasNext, onStep, onClose }: ViewerProps) {
  const [rotation, setRotation] = useState(0)
  const [scale, setScale] = useState(1)
  const zoom = useRef<ReactZoomPanPinchRef>(null)
  const dialog = useRef<HTMLDivElement>(null)
  useEffect(() => {
    dialog.current?.focus()
  }, [])

  const actions: Record<ViewerProps['buttons'][number], [IconType, string, () => void]> = {
    leftTurn: ['image-rotate-left', '向左旋转', () => setRotation(rotation - 90)],
    rightTurn: ['image-rotate-right', '向右旋转', () => setRotation(rotation + 90)],
    download: ['image-download', '保存图片', () => downloadImage(picture.src, picture.name)],
    close: ['image-close', '关闭', onClose],
  }
  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (key === 'ArrowLeft') onStep(-1)
    else if (key === 'ArrowRight') onStep(1)
    else if (key === 'Escape') onClose()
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
      <TransformWrapper
        ref={zoom}
        minScale={SMALLEST}
        maxScale={LARGEST}
        centerOnInit
        centerZoomedOut
        limitToBounds={false}
        wheel={{ step: 0.15 }}
        onTransform={(_ref, state) => setScale(state.scale)}
      >
        <TransformComponent wrapperStyle={WHOLE} contentStyle={WHOLE}>
          {/* biome-ignore lint/a11y/noStaticElementInteractions: Escape does the same */}
          {/* biome-ignore lint/a11y/useKeyWithClickEvents: Escape does the same */}
          <div
            className={styles.backdrop}
            onClick={({ target, currentTarget }) => target === currentTarget && onClose()}
          >
            <Photo picture={picture} rotation={rotation} />
          </div>
        </TransformComponent>
      </TransformWrapper>
      {hasPrevious && (
        <IconButton
          label="上一张"
          className={`${styles.step} ${styles.previous}`}
          onClick={() => onStep(-1)}
        >
          <Icon type="image-left" size={72} />
        </IconButton>
      )}
      {hasNext && (
        <IconButton
          label="下一张"
          className={`${styles.step} ${styles.next}`}
          onClick={() => onStep(1)}
        >
          <Icon type="image-right" size={72} />
        </IconButton>
      )}
      <div className={styles.toolbar}>
        {buttons.map((name) => {
          const [icon, label, act] = actions[name]
          return (
            <IconButton key={name} label={label} className={styles.tool ?? ''} onClick={act}>
              <Icon type={icon} size={24} />
            </IconButton>
          )
        })}
      </div>
      <output className={styles.scale}>{Math.round(100 * scale)}%</output>
    </div>,
    document.body,
  )
}

function Photo({ picture, rotation }: { picture: PreviewPicture; rotation: number }) {
  const [retries, setRetries] = useState(0)
  const [isLoaded, setLoaded] = useState(false)
  const { src, reducedSrc } = picture
  const other = toPngAddress(src)
  // An address that hasn't changed would load nothing, so each try has one of its own.
  const address = retries === 0 ? reducedSrc || src : other && `${other}#${retries}`
  if (!address || retries > MOST_RETRIES) return null
  return (
    <>
      {!isLoaded && <Spinner />}
      <img
        src={address}
        alt="图片"
        draggable={false}
        className={styles.photo}
        data-loaded={isLoaded}
        // The library would let clicks through to the backdrop.
        style={{ rotate: `${rotation}deg`, pointerEvents: 'auto' }}
        onLoad={() => setLoaded(true)}
        onError={() => setRetries(retries + 1)}
      />
    </>
  )
}
