import { useState } from 'react'
import { read } from '../channels/channel-api'
import { useLoaded } from '../channels/useLoaded'
import { useCurrentVisitChannelID } from '../channels/visit/current-visit'
import { Dialog } from '../components/Dialog/Dialog'
import { Empty } from '../components/Empty/Empty'
import { Icon } from '../components/Icon/Icon'
import { IconButton } from '../components/IconButton/IconButton'
import { Spinner } from '../components/Spinner/Spinner'
import { useInteractEvents } from '../services/dialog-bus/useInteractEvents'
import { getSetting } from '../services/settings'
import styles from './ChannelHotModal.module.css'

interface HeatTask {
  taskName?: string
  taskStatus?: number
  condCurrent?: number
  condTotal?: number
  taskHotReward?: number
  taskHotDays?: string | number
}

interface Heat {
  awardHotFlow?: number | string
  taskGroupList?: { title?: string; taskList?: HeatTask[] }[]
}

const DONE = 1

/** What gives the open channel its heat. */
export function ChannelHotModal() {
  const firstChannelId = useCurrentVisitChannelID('firstChannelId')
  const [channel, setChannel] = useState(0)
  useInteractEvents(({ type }) => {
    if (type === 'TASK_HOT_POP') setChannel(firstChannelId)
    if (type === 'UNCOVER_ROOM') setChannel(0)
  })
  const close = () => setChannel(0)
  if (!channel) return null
  if (channel !== firstChannelId) {
    close()
    return null
  }
  return <HeatDialog firstChannelId={channel} close={close} />
}

function HeatDialog({ firstChannelId, close }: { firstChannelId: number; close: () => void }) {
  const [showsDetails, setShowsDetails] = useState(false)
  const [heat] = useLoaded(async () => {
    const reply = await read<Heat>('channelCarnival/getAnchorHotTask', { firstChannelId })
    // A channel may have nothing to tell yet.
    return reply && { ...reply, data: reply.data ?? {} }
  })
  const title = showsDetails ? (
    <>
      <IconButton label="返回" className={styles.back} onClick={() => setShowsDetails(false)}>
        <Icon type="back" size={20} />
      </IconButton>
      热度奖励明细
    </>
  ) : (
    '热度奖励'
  )
  return (
    <Dialog
      open
      width={420}
      height={500}
      title={title}
      contentNoPadding={showsDetails}
      okText="确定"
      cancelText="取消"
      onClose={close}
    >
      {showsDetails ? (
        <iframe
          src={`${getSetting('MAIN_URL')}/pages/anchor-hot-award?fid=${firstChannelId}`}
          title="iframe"
          scrolling="no"
          className={styles.details}
        />
      ) : heat ? (
        <Tasks heat={heat} showDetails={() => setShowsDetails(true)} />
      ) : (
        <div className={styles.waiting}>
          <Spinner />
        </div>
      )}
    </Dialog>
  )
}

function Tasks({ heat, showDetails }: { heat: Heat; showDetails: () => void }) {
  const { awardHotFlow, taskGroupList = [] } = heat
  return (
    <>
      <button type="button" className={styles.total} onClick={showDetails}>
        <Icon type="fire" size={20} />
        <b>{awardHotFlow || 0}</b>
        <span>热度明细</span>
        <Icon type="arrow-right" size={12} />
      </button>
      {taskGroupList.length === 0 && <Empty emptyText="当前暂无热度奖励" />}
      {taskGroupList.map(({ title, taskList = [] }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they come once, and have no ids
        <section key={index} className={styles.group}>
          <h3>{title || '频道任务'}</h3>
          {taskList.map((task, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: they come once, and have no ids
            <Task key={place} task={task} />
          ))}
        </section>
      ))}
    </>
  )
}

function Task({ task }: { task: HeatTask }) {
  const { taskName, taskStatus, condCurrent = 0, condTotal = 0, taskHotReward, taskHotDays } = task
  const name = taskName || '频道任务名称'
  return (
    <div className={styles.task}>
      <span className={styles.name}>{name}</span>
      <span className={styles.state} data-done={taskStatus === DONE}>
        {taskStatus === DONE ? '已完成' : `(${condCurrent}/${condTotal})`}
      </span>
      <span className={styles.reward}>
        +{taskHotReward || 0}
        {taskHotDays && ` (${taskHotDays})`}
      </span>
      <progress aria-label={name} value={condTotal && condCurrent} max={condTotal || 1} />
    </div>
  )
}
