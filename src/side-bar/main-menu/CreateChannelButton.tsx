import { useEffect, useState } from 'react'
import { selectCommonConfig } from '../../channels/notify/channel-config'
import { Icon } from '../../components/Icon/Icon'
import { IconButton } from '../../components/IconButton/IconButton'
import { useAppSelector } from '../../store/app-hooks'
import { useLockFn } from '../../timing/useLockFn'
import { GuideCard } from '../GuideCard'
import { sideBarDots } from '../side-bar-dots'
import styles from './CreateChannelButton.module.css'
import { createChannel } from './create-channel'

const GUIDE_KEY = 'zvChannel:guideForCreateChannelVisited'
const GUIDE_DELAY = 1000

/** Shown where the servers let people create channels. */
export function CreateChannelButton({ className }: { className: string | undefined }) {
  const isOffered = useAppSelector(
    (state) => Number(selectCommonConfig(state).selfCreateSwitch) === 1,
  )
  const [isGuideOpen, setGuideOpen] = useState(false)
  const create = useLockFn(createChannel, () => api.focusCreateChannelDialog())
  useEffect(() => {
    if (!isOffered) return
    const timer = setTimeout(
      () => setGuideOpen(localStorage.getItem(GUIDE_KEY) !== '1'),
      GUIDE_DELAY,
    )
    return () => clearTimeout(timer)
  }, [isOffered])
  if (!isOffered) return null

  const endGuide = () => {
    localStorage.setItem(GUIDE_KEY, '1')
    setGuideOpen(false)
  }
  return (
    <div className={styles.place}>
      <IconButton
        label="创建频道"
        className={className ?? ''}
        onClick={() => {
          sideBarDots.Point_200500J0100V_Click_dot()
          endGuide()
          create()
        }}
      >
        <Icon type="add" size={22} />
      </IconButton>
      {isGuideOpen && (
        <GuideCard
          label="创建频道"
          className={styles.guide}
          task="立即创建"
          onTask={create}
          onEnd={endGuide}
        >
          来这里可以创建属于自己的频道啦
        </GuideCard>
      )}
    </div>
  )
}
