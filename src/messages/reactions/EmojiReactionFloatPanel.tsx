import { Popup } from '../../components/Popup/Popup'
import { useDialogRequest } from '../../services/dialog-bus/useDialogRequest'
import { useService } from '../../services/service-look-up'
import { OperationServices } from '../actions/operation-services'
import { useCloseAfterLeave } from '../actions/useCloseAfterLeave'
import styles from './Reactions.module.css'
import { isUsable, type ReactionEmotion, useReactionEmotions } from './reaction-emotions'
import { PICKER_WIDTH } from './reaction-picker'
import { getLastReactionEmotion } from './recent-reactions'

/** What the user can react with, his latest choices first. */
export function EmojiReactionFloatPanel() {
  const [request, close] = useDialogRequest(({ type, data }) => {
    if (type === 'SHOW_EMOJI_FLOAT_PANEL') return data
    return type === 'CLOSE_EMOJI_FLOAT_PANEL' ? null : undefined
  })
  const operations = useService(OperationServices)
  const all = useReactionEmotions().filter(isUsable)
  const closeAfterLeave = useCloseAfterLeave(request, close)
  if (!request) return null

  const choose = (emoji: ReactionEmotion) => {
    close()
    operations.handleReactionEmotionSelect(request.target, emoji)
  }
  const recent = getLastReactionEmotion().flatMap(
    ({ id }) => all.find((kind) => Number(kind.id) === Number(id)) ?? [],
  )
  return (
    <Popup
      role="dialog"
      label="选择表态"
      at={request.at}
      onClose={close}
      onPointerLeave={closeAfterLeave}
    >
      <div className={styles.picker} style={{ width: PICKER_WIDTH }}>
        {recent.length > 0 && <Section title="最近使用" emojis={recent} onChoose={choose} />}
        <Section title="所有表情" emojis={all} onChoose={choose} />
      </div>
    </Popup>
  )
}

interface SectionProps {
  title: string
  emojis: readonly ReactionEmotion[]
  onChoose: (emoji: ReactionEmotion) => void
}

const Section = ({ title, emojis, onChoose }: SectionProps) => (
  <section>
    <h2>{title}</h2>
    <div className={styles.faces}>
      {emojis.map((emoji) => (
        <button key={emoji.id} type="button" data-hint={emoji.name} onClick={() => onChoose(emoji)}>
          <img src={emoji.thumbUrl} alt={emoji.name} />
        </button>
      ))}
    </div>
  </section>
)
