import { type Ref, useRef, useState } from 'react'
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
/** Pixels that a click may move; beyond, the picture is dragged. */
const STILL = 5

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
  const backdrop = useRef<HTMLDivElement>(null)
  const pressed = useRef({ clientX: 0, clientY: 0 })
  const { src, reducedSrc } = picture
  // Another format would be one of the whole picture, which is too large to be drawn.
  const other = reducedSrc || toPngAddress(src)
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
      // It would glide on also after it was held still.
      velocityAnimation={{ disabled: true }}
      // The library adds this for each pixel: so it grows and shrinks evenly.
      wheel={{ step: scale * ZOOM_PER_PIXEL }}
      onTransform={(_ref, state) => onScale(state.scale)}
    >
      <TransformComponent
        wrapperStyle={WHOLE}
        contentStyle={WHOLE}
        // What it holds shrinks and moves with the picture, so that it lies beside that only at first.
        wrapperProps={{
          onPointerDown: ({ clientX, clientY }) => {
            pressed.current = { clientX, clientY }
          },
          onClick: ({ target, clientX, clientY }) => {
            const from = pressed.current
            if (Math.hypot(clientX - from.clientX, clientY - from.clientY) > STILL) return
            if (target instanceof Node && target.contains(backdrop.current)) onClose()
            else onClick()
          },
        }}
      >
        <div ref={backdrop} className={styles.backdrop}>
          {!isGone && !isLoaded && <Spinner />}
          {!isGone && (
            <MovingPicture
              isCovered
              src={address}
              className={styles.photo}
              data-loaded={isLoaded}
              data-turned={rotation % 180 !== 0}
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
