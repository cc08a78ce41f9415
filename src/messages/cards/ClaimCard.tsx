import { isPlainObject } from 'es-toolkit'
import { getSingleInstance } from '../../services/service-look-up'
import { textOf } from '../../values/foreign'
import { readCustomData } from '../custom-data'
import type { MessageBodyProps } from '../message-bodies'
import { useReactionEmotions } from '../reactions/reaction-emotions'
import { MessageServices } from '../text/message-services'
import { TextPayloadArray } from '../text/TextPayloadArray'
import styles from './ActivityCard.module.css'

/** A rule by which a reaction gives its user an identity group. */
export function ClaimCard({ message }: MessageBodyProps) {
  // Their faces may come later than the message.
  useReactionEmotions()
  const card = readClaim(message)
  if (!card) return null
  return (
    <div className={styles.message}>
      <TextPayloadArray array={card.list} />
      <div className={styles.card}>
        {card.mode && <span className={styles.foot}>{card.mode}</span>}
        {card.options.map(({ reaction, color, name, description }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the options of a rule stay in their order
          <div key={index} className={styles.option}>
            <span className={styles.reaction}>
              <TextPayloadArray array={reaction} />
            </span>
            <span className={styles.dot} style={{ backgroundColor: color }} />
            <span className={styles.name}>{name}</span>
            {description && <span className={styles.description}>{description}</span>}
          </div>
        ))}
      </div>
    </div>
  )
}

/** More would only keep the readers of a stranger's message waiting. */
const MOST_OPTIONS = 100

function readClaim(message: MessageBodyProps['message']) {
  const services = getSingleInstance(MessageServices)
  const customData = readCustomData(message)
  const card = services.getDeclareDesc(message, customData)
  if (!card) return undefined
  const { optList, selectText } = card.payload
  const sent = Array.isArray(optList) ? optList.slice(0, MOST_OPTIONS) : []
  const options = sent.filter(isPlainObject).map((option) => {
    const group = isPlainObject(option.identityGroupInfo) ? option.identityGroupInfo : {}
    const reaction = textOf(option.declareEmoticonText)
    return {
      reaction: services.getSwitchTextPayloadData(reaction, { ...customData, isDeclare: 1 })
        .texSwitchPayloadArray,
      color: textOf(group.color) || '#999',
      name: textOf(group.name),
      description: textOf(option.identityDesc),
    }
  })
  return { list: card.list, mode: textOf(selectText), options }
}
