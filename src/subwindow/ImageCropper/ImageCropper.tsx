import 'cropperjs/dist/cropper.css'
import { useLayoutEffect, useRef, useState } from 'react'
import { Cropper, type ReactCropperElement } from 'react-cropper'
import type { CropperInput } from '#common/ipc/general'
import { EndButton } from '../../components/Dialog/EndButton'
import { Spinner } from '../../components/Spinner/Spinner'
import { getBridge } from '../../services/bridge'
import { useLockFn } from '../../timing/useLockFn'
import { useSubWindowInitialParams } from '../subWindowStore'
import { useCloseOnEscape } from '../useCloseOnEscape'
import { cropRatio, outputType } from './crop-rules'
import styles from './ImageCropper.module.css'

const ownWindow = getBridge('image-cropper')

/** Longer sides than this only cost memory and time on their way to the caller. */
const LONGEST_SIDE = 4096

export function ImageCropper() {
  const input: Partial<CropperInput> = useSubWindowInitialParams()
  useLayoutEffect(() => {
    api.resizeWindow({ width: 608, height: 588, center: true })
  }, [])
  useCloseOnEscape()
  return <Crop key={input.imageData} input={input} />
}

function Crop({ input }: { input: Partial<CropperInput> }) {
  const picture = useRef<ReactCropperElement>(null)
  const [state, setState] = useState<'loading' | 'ready' | 'unreadable' | 'sent'>(
    input.imageData === '' ? 'unreadable' : 'loading',
  )

  const answer = useLockFn(async (isConfirmed: boolean) => {
    const imageData = isConfirmed ? crop() : ''
    await ownWindow.bridge.windowBroadcast.sendMessage('onOutput', { imageData })
    setState('sent')
  })

  const crop = () => {
    const type = outputType(input)
    const canvas = picture.current?.cropper.getCroppedCanvas({
      maxWidth: LONGEST_SIDE,
      maxHeight: LONGEST_SIDE,
      // A JPEG has no transparency: without a colour to lie on, the clear parts would turn black.
      fillColor: type === 'image/jpeg' ? '#fff' : 'transparent',
    })
    return canvas?.toDataURL(type) ?? ''
  }

  const checkPicture = () => {
    // A drawing may open and yet have no size.
    const isEmpty = !picture.current?.cropper.getImageData().naturalWidth
    setState(isEmpty ? 'unreadable' : 'ready')
  }

  return (
    <section className={styles.page}>
      <h1 className={styles.heading}>图片剪裁</h1>
      <div className={styles.area}>
        {input.imageData && (state === 'loading' || state === 'ready') && (
          <Cropper
            ref={picture}
            className={styles.cropper}
            src={input.imageData}
            alt="要剪裁的图片"
            aspectRatio={cropRatio(input)}
            initialAspectRatio={1}
            autoCropArea={1}
            viewMode={1}
            dragMode="move"
            toggleDragModeOnDblclick={false}
            background={false}
            minContainerWidth={300}
            minContainerHeight={300}
            checkOrientation={false}
            ready={checkPicture}
            onError={() => setState('unreadable')}
          />
        )}
        {state === 'loading' && (
          <div className={styles.overlay}>
            <Spinner />
          </div>
        )}
        {state === 'unreadable' && (
          <p role="alert" className={styles.overlay}>
            无法打开这张图片，请换一张再试
          </p>
        )}
      </div>
      <footer className={styles.footer}>
        <EndButton typeColor={0} disabled={state === 'sent'} onClick={() => answer(false)}>
          取消
        </EndButton>
        <EndButton disabled={state !== 'ready'} onClick={() => answer(true)}>
          确定
        </EndButton>
      </footer>
    </section>
  )
}
