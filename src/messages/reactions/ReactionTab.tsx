import { useEffect, useState } from 'react'
import { streamDot } from '../../analytics/dots'
import { Empty } from '../../components/Empty/Empty'
import { Icon } from '../../components/Icon/Icon'
import { Spinner } from '../../components/Spinner/Spinner'
import type { ReactionEntry } from '../chat-list-message'
import { describePlace } from '../message-dots'
import { EmotionFace } from './EmotionFace'
import type { MessageDialogRequest } from './message-dialog'
import styles from './ReactionTab.module.css'
import { ReactionUsers } from './ReactionUsers'
import { countText, emotionOf, useReactionEmotions } from './reaction-emotions'
import { requestReactions } from './reaction-requests'

/** Who has reacted to a message, kind by kind. */
export function ReactionTab({ request }: { request: MessageDialogRequest }) {
  const [entries, setEntries] = useState<ReactionEntry[]>()
  const [chosen, setChosen] = useState<ReactionEntry['declareEmoticonId']>()
  const kinds = useReactionEmotions()
  useEffect(() => {
    let isOpen = true
    requestReactions(request).then((loaded) => {
      if (!isOpen) return
      setEntries(loaded)
      setChosen(loaded[0]?.declareEmoticonId)
    })
    report(request)
    return () => {
      isOpen = false
    }
  }, [request])

  if (!entries) {
    return (
      <div className={styles.waiting}>
        <Spinner />
      </div>
    )
  }
  if (chosen === undefined) {
    const icon = <Icon type="emoji-default" size={136} />
    return <Empty className={styles.waiting ?? ''} icon={icon} emptyText="暂无表态信息" />
  }
  return (
    <>
      <div role="tablist" aria-label="表态" className={styles.kinds}>
        {entries.map((entry) => {
          const { declareEmoticonId: id, count } = entry
          const emoji = emotionOf(entry, kinds)
          return (
            <button
              key={id}
              type="button"
              role="tab"
              aria-selected={id === chosen}
              className={styles.kind}
              data-hint={emoji.name}
              onClick={() => setChosen(id)}
            >
              <EmotionFace emoji={emoji} />
              {countText(count)}
            </button>
          )
        })}
      </div>
      <ReactionUsers key={chosen} message={request} declareEmoticonId={chosen} />
    </>
  )
}

function report({ ID: id, ...room }: MessageDialogRequest) {
  const { _zpindao_type: _, ...place } = describePlace({ ...room, id })
  streamDot.expose('11010220200F', place)
}
