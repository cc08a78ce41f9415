import { type CSSProperties, type RefObject, useEffect, useEffectEvent, useState } from 'react'
import { isPlatformPage } from '#common/webapi/own-hosts'
import { holdFocus } from '../components/hold-focus'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { Spinner } from '../components/Spinner/Spinner'
import { useOnEscape } from '../components/useOnEscape'
import { isSameUser, useLoginStore } from '../signin/my-user-info'
import { useRetries } from '../timing/useRetries'
import styles from './ActivityFrameBox.module.css'

interface ActivityFrameBoxProps {
  frame: RefObject<HTMLIFrameElement | null>
  url: string
  title: string
  /** Size of the box. */
  style?: CSSProperties | undefined
  /** Where the page may be higher than the window: the box scrolls. */
  pageHeight?: number
  /** Some pages close themselves. */
  hasCloseButton?: boolean
  onClose: () => void
}

/** Pages of others may not hold up the window with questions, save files or lead it elsewhere. */
const FOR_OTHERS = 'allow-scripts allow-same-origin allow-forms allow-popups'
/** Nor may the platform's lead it elsewhere: their links put pages of others into the same frame. */
const FOR_OWN = `${FOR_OTHERS} allow-modals allow-downloads`

/** A web page in a box over the window. A click beside the box closes it. */
export function ActivityFrameBox(props: ActivityFrameBoxProps) {
  const { frame, url, title, style, pageHeight, hasCloseButton = true, onClose } = props
  const isOwn = isPlatformPage(url, hostChannel.environment.config)
  const isReached = useIsReached(url)
  const uid = useLoginStore('uid')
  const [viewer] = useState(uid)
  useOnEscape(onClose)
  const close = useEffectEvent(onClose)
  useEffect(() => {
    // The page may know him.
    if (!isSameUser(uid, viewer)) close()
  }, [uid, viewer])
  return (
    <div className={styles.cover}>
      <button
        type="button"
        data-may-go
        className={styles.around}
        aria-label="返回频道"
        onClick={onClose}
      />
      <div
        // Or what is typed would still go into the room.
        ref={holdFocus}
        role="dialog"
        aria-label={title}
        tabIndex={-1}
        className={styles.box}
        style={style}
      >
        <div className={styles.waiting}>{isReached ? <Spinner /> : '网络异常，请稍后再试'}</div>
        {isReached && (
          <iframe
            ref={frame}
            src={url}
            sandbox={isOwn ? FOR_OWN : FOR_OTHERS}
            title={title}
            scrolling="no"
            style={{ height: pageHeight }}
          />
        )}
        {hasCloseButton && (
          <IconButton label="关闭" className={styles.close} onClick={onClose}>
            <Icon type="close" size={16} />
          </IconButton>
        )}
      </div>
    </div>
  )
}

/** A frame doesn't tell whether its page has loaded. Once that stands there, it looks after itself. */
function useIsReached(url: string): boolean {
  const [isReached, setReached] = useState(true)
  const look = async () => {
    const site = fetch(new URL(url).origin, { method: 'HEAD', mode: 'no-cors' })
    setReached(await site.then(Boolean, () => false))
  }
  const begin = useEffectEvent(look)
  useEffect(() => void begin(), [])
  useRetries(!isReached, look)
  return isReached
}
