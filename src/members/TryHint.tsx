import { useEffect, useState } from 'react'
import { ONLINE_STATUS } from '#common/online-status'
import { loadedLater } from '../components/loaded-later'
import pointer from './try-hint.svga?url'
import styles from './UserCard.module.css'

const SEEN = 'CHANNEL_USER_CARD_TRY_CLICK_2022'
const SHOWN_FOR = 5000
const ZVSvgaPlayer = loadedLater(
  async () => (await import('../components/zv-svgaplayer/ZVSvgaPlayer')).ZVSvgaPlayer,
)
const { ON_LIVE, ON_VOICE } = ONLINE_STATUS

/** Says once that the picture leads to where its member is. */
export function TryHint({ status }: { status: number | undefined }) {
  const leadsSomewhere = status === ON_LIVE || status === ON_VOICE
  const [isShown, setShown] = useState(() => leadsSomewhere && !localStorage.getItem(SEEN))
  useEffect(() => {
    if (!isShown) return
    localStorage.setItem(SEEN, '1')
    const timer = setTimeout(() => setShown(false), SHOWN_FOR)
    return () => clearTimeout(timer)
  }, [isShown])
  if (!isShown) return null
  return (
    <span className={styles.hint}>
      <ZVSvgaPlayer url={pointer} width={28} height={20} />
      点我试试
    </span>
  )
}
