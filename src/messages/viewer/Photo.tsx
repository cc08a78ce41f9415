import { type Ref, useState } from 'react'
import {
  type ReactZoomPanPinchRef,
  TransformComponent,
  TransformWrapper,
} from 'react-zoom-pan-pinch'
import { Spinner } from '../../components/Spinner/Spinner'
import type { PreviewPicture } from '../image-preview'
import { MovingPicture } from '../media/MovingPicture'
import { toPngAddress } from '../media/picture-address'
import styles from './ImagePreview.module.css'

const SMALLEST = 0.1
const LARGEST = 10
/** A notch of a mouse wheel has a hundred. */
const ZOOM_PER_PIXEL = 0.002
const MOST_RETRIES = 3

/** The library's own styles come later than those of a class. */
const WHOLE = { width: '100vw', height: '100vh' }

interface PhotoProps {
  ref: Ref<ReactZoomPanPinchRef>
  picture: PreviewPicture
  scale: number
  rotation: number
  onScale: (scale: number) => void
  onClick: () => void
  onClose: () => void
}

/** A picture that can be dragged and zoomed. */
export function Photo(props: PhotoProps) {
  const { ref, picture, scale, rotation, onScale, onClick, onClose } = props
  const [initialScale] = useState(scale)
  const [largest, setLargest] = useState(LARGEST)
  const [retries, setRetries] = useState(0)
  const [isLoaded, setLoaded] = useState(false)
  const { src, reducedSrc } = picture
  const other = toPngAddress(src)
  // An address that hasn't changed would load nothing, so each try has one of its own.
  const address = retries === 0 ? reducedSrc || src : other && `${other}#${retries}`
  const isGone = !address || retries > MOST_RETRIES
  return (
    <TransformWrapper
      ref={ref}
      initialScale={initialScale}
      minScale={SMALLEST}
      maxScale={largest}
      centerOnInit
      centerZoomedOut
      limitToBounds={false}
      // The library adds this for each pixel: so it grows and shrinks evenly.
      wheel={{ step: scale * ZOOM_PER_PIXEL }}
      onTransform={(_ref, state) => onScale(state.scale)}
    >
      <TransformComponent wrapperStyle={WHOLE} contentStyle={WHOLE}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: Escape does the same */}
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: Escape does the same */}
        <div
          className={styles.backdrop}
          onClick={({ target, currentTarget }) => (target === currentTarget ? onClose : onClick)()}
        >
          {!isGone && !isLoaded && <Spinner />}
          {!isGone && (
            <MovingPicture
              isCovered
              src={address}
              className={styles.photo}
              data-loaded={isLoaded}
              // The library would let clicks through to the backdrop.
              style={{ rotate: `${rotation}deg`, pointerEvents: 'auto' }}
              onLoad={({ currentTarget: { naturalWidth, offsetWidth } }) => {
                setLargest(Math.max(LARGEST, naturalWidth / offsetWidth))
                setLoaded(true)
              }}
              onError={() => setRetries(retries + 1)}
            />
          )}
        </div>
      </TransformComponent>
    </TransformWrapper>
  )
}
