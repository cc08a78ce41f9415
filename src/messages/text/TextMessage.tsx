import { isPlainObject } from 'es-toolkit'
import { useMemo } from 'react'
import { isVoiceType } from '#common/channel-kinds'
import { useCurrentSubChannelInfo } from '../../channels/current-channel'
import { Icon } from '../../components/Icon/Icon'
import { getSingleInstance } from '../../services/service-look-up'
import { withFewAccents } from '../../values/foreign'
import { AccountExchangeCard } from '../cards/AccountExchangeCard'
import { cardEntriesOf } from '../cards/card-entries'
import { IdentifiableLinkMessageCard } from '../cards/LinkCards'
import { readCustomData } from '../custom-data'
import type { MessageBodyProps } from '../message-bodies'
import { MessageOrigin } from '../message-origin'
import { CustomText } from './CustomText'
import { LongText } from './LongText'
import { MessageServices } from './message-services'
import styles from './TextMessage.module.css'
import { useTextDots } from './text-dots'
import { useFold } from './useFold'

export function TextMessage({
  message,
  origin,
  firstChannelId,
  secondChannelId,
}: MessageBodyProps) {
  const { ID, cloudCustomData, payload } = message
  const text = useMemo(() => withFewAccents(payload?.text ?? ''), [payload?.text])
  const fold = useFold(ID, text, origin !== MessageOrigin.ToDoModal)
  const customMsg = useMemo(() => readCustomData({ cloudCustomData }), [cloudCustomData])
  const { texSwitchPayloadArray: parts, identifiableLinkList } = useMemo(
    () => getSingleInstance(MessageServices).getSwitchTextPayloadData(fold.needed, customMsg),
    [fold.needed, customMsg],
  )
  const [firstLink] = identifiableLinkList
  const cards = useMemo(() => cardEntriesOf(customMsg, firstLink), [customMsg, firstLink])
  const isInVoice = isVoiceType(useCurrentSubChannelInfo().secondChannelType)
  const place = { firstChannelId, secondChannelId }
  const { reportClick, reportCardClick } = useTextDots(message, parts, cards, fold.box, place)
  if (parts.length === 0 && !cloudCustomData) return null
  return (
    <div className={styles.text} data-text>
      <div ref={fold.box} className={fold.isFolded ? styles.folded : undefined}>
        <LongText parts={parts} onClick={reportClick} />
        {fold.needed === text && <CustomText customMsg={customMsg} />}
      </div>
      {isPlainObject(customMsg.gameExchangeCard) && (
        <AccountExchangeCard sent={customMsg.gameExchangeCard} />
      )}
      {!isInVoice && (
        <IdentifiableLinkMessageCard entries={cards} ID={message.ID} dotClick={reportCardClick} />
      )}
      {fold.isFoldable && (
        <button
          type="button"
          aria-expanded={!fold.isFolded}
          className={styles.switch}
          onClick={fold.toggle}
        >
          {fold.isFolded ? '展开' : '收起'}
          <Icon type="arrow-down" size={12} className={fold.isFolded ? '' : styles.up} />
        </button>
      )}
    </div>
  )
}
