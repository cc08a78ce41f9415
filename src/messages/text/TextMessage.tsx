import { memo, useMemo } from 'react'
import { Icon } from '../../components/Icon/Icon'
import { getSingleInstance } from '../../services/service-look-up'
import { readCustomData } from '../custom-data'
import type { MessageBodyProps } from '../message-bodies'
import { MessageOrigin } from '../message-origin'
import { CustomText } from './CustomText'
import { toChunks } from './chunks'
import { MessageServices } from './message-services'
import type { TextPayloadPart } from './parts'
import styles from './TextMessage.module.css'
import { type HandleItemClick, TextPayloadArray } from './TextPayloadArray'
import { useTextDots } from './text-dots'
import { useFold } from './useFold'

/** The body of a text message. Of a long text no more is drawn than shows. */
export function TextMessage({
  message,
  origin,
  firstChannelId,
  secondChannelId,
}: MessageBodyProps) {
  const { ID, cloudCustomData } = message
  const text = message.payload?.text ?? ''
  const customMsg = useMemo(() => readCustomData({ cloudCustomData }), [cloudCustomData])
  const { parts, chunks } = useMemo(() => {
    const parsed = getSingleInstance(MessageServices).getSwitchTextPayloadData(text, customMsg)
    const parts = parsed.texSwitchPayloadArray
    return { parts, chunks: toChunks(parts) }
  }, [text, customMsg])
  const fold = useFold(ID, text, chunks.length, origin !== MessageOrigin.ToDoModal)
  const reportClick = useTextDots(message, parts, fold.box, { firstChannelId, secondChannelId })
  if (parts.length === 0 && !cloudCustomData) return null
  return (
    <div className={styles.text} data-text>
      <div ref={fold.box} className={fold.isFolded ? styles.folded : undefined}>
        {chunks.slice(0, fold.shown).map((chunk, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: chunks stay in their order
          <Chunk key={index} parts={chunk} onClick={reportClick} />
        ))}
        {fold.shown >= chunks.length && <CustomText customMsg={customMsg} />}
      </div>
      {fold.isFoldable && (
        <button type="button" className={styles.switch} onClick={fold.toggle}>
          {fold.isFolded ? '展开' : '收起'}
          <Icon type="arrow-down" size={12} className={fold.isFolded ? '' : styles.up} />
        </button>
      )}
    </div>
  )
}

interface ChunkProps {
  parts: readonly TextPayloadPart[]
  onClick: HandleItemClick
}

const Chunk = memo(function Chunk({ parts, onClick }: ChunkProps) {
  return <TextPayloadArray array={parts} handleItemClick={onClick} />
})
