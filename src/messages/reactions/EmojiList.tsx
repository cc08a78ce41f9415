import { useRef } from 'react'
import { Icon } from '../../components/Icon/Icon'
import { notify } from '../../components/ToastHost/notify'
import { useService } from '../../services/service-look-up'
import { actionDots } from '../actions/action-dots'
import type { ActionTarget } from '../actions/action-target'
import { OperationServices } from '../actions/operation-services'
import type { ReactionEntry } from '../chat-list-message'
import { EmotionFace } from './EmotionFace'
import styles from './Reactions.module.css'
import { countText, emotionOf, useReactionEmotions } from './reaction-emotions'
import { showReactionPicker } from './reaction-picker'

const CHOOSES = 10

/** How people have reacted to a message. A click joins them, or takes the user's own back. */
export function EmojiList({ target }: { target: ActionTarget }) {
  const operations = useService(OperationServices)
  const kinds = useReactionEmotions()
  const isBusy = useRef(false)

  const toggle = async (entry: ReactionEntry) => {
    if (isBusy.current) return notify('info', '请勿频繁操作')
    isBusy.current = true
    const emoji = emotionOf(entry, kinds)
    await (Number(entry.hasClick)
      ? operations.cancelDeclareEmoticon(target, emoji)
      : operations.handleReactionEmotionSelect(target, emoji))
    isBusy.current = false
  }
  return (
    <div className={styles.chips}>
      {target.message.emojiList?.map((entry) => {
        const emoji = emotionOf(entry, kinds)
        return (
          <button
            key={entry.declareEmoticonId}
            type="button"
            className={styles.chip}
            aria-pressed={Number(entry.hasClick) === 1}
            data-hint={emoji.name}
            data-may-go
            onClick={() => toggle(entry)}
          >
            <EmotionFace emoji={emoji} />
            {countText(entry.count)}
          </button>
        )
      })}
      <button
        type="button"
        className={styles.chip}
        aria-label="添加表态"
        data-hint="添加表态"
        onClick={({ currentTarget }) => {
          showReactionPicker(target, currentTarget.getBoundingClientRect())
          actionDots.click(target, CHOOSES)
        }}
      >
        <Icon type="emoji" size={16} />
      </button>
    </div>
  )
}
