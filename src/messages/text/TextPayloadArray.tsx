import { isChannelId } from '#common/channel-ids'
import { URL_SOURCE } from '#common/url-source'
import { RouteService } from '../../channels/entering/route-service'
import { selectSecondChannelIdsByFid } from '../../channels/rooms/groups'
import { selectCurrentVisitChannelID } from '../../channels/visit/current-visit'
import { modalConfirm } from '../../components/ConfirmDialog/modal-confirm'
import { MemberLink, type MemberLinkProps } from '../../members/MemberLink'
import { getSingleInstance } from '../../services/service-look-up'
import { useLoginStore } from '../../signin/my-user-info'
import { getStore } from '../../store/app-store'
import { reverseEscapeChar } from '../../text/entities'
import { jumpRoom, openLink } from '../../text/links'
import type { SubChannelAnchor, TextPayloadPart } from './parts'
import styles from './TextPayloadArray.module.css'

/** What was clicked in a text, for analytics. */
export type HandleItemClick = (kind: '#' | '@' | 'link', clicked?: { link: string }) => void

interface TextPayloadArrayProps {
  array: readonly TextPayloadPart[]
  handleItemClick?: HandleItemClick | undefined
}

/** A parsed text. Its anchors and links lead somewhere. */
export const TextPayloadArray = ({ array, handleItemClick }: TextPayloadArrayProps) =>
  array.map((part, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a text have no other name
    <Part key={index} part={part} next={array[index + 1]} handleItemClick={handleItemClick} />
  ))

interface PartProps {
  part: TextPayloadPart
  next: TextPayloadPart | undefined
  handleItemClick: HandleItemClick | undefined
}

function Part({ part, next, handleItemClick }: PartProps) {
  switch (part.type) {
    case 'br':
      return <br />
    case 'emoji':
      return <img className={styles.emoji} src={part.value} alt={part.key} />
    case '@':
      return (
        <>
          <Mention hashUid={part.uHashId} onClick={() => handleItemClick?.('@')}>
            {reverseEscapeChar(part.value).trimEnd()}
          </Mention>
          {!beginsWithBlank(next) && ' '}
        </>
      )
    case '#':
      return (
        <button
          type="button"
          className={styles.anchor}
          data-hint={part.value}
          onClick={(event) => {
            event.stopPropagation()
            handleItemClick?.('#')
            follow(part)
          }}
        >
          {part.value}
        </button>
      )
    case 'link':
      return (
        // Marks before it could turn an address round, so that it names another site.
        <a
          dir="ltr"
          href={part.link}
          data-hint={part.value}
          onClick={(event) => {
            event.stopPropagation()
            event.preventDefault()
            openLink(part.link)
            handleItemClick?.('link', part)
          }}
        >
          {part.value}
        </a>
      )
    default:
      return part.value
  }
}

/** The user finds his own name at a glance. */
function Mention(props: Pick<MemberLinkProps, 'hashUid' | 'onClick' | 'children'>) {
  const isMe = useLoginStore('timUid') === props.hashUid
  return (
    <MemberLink {...props} className={isMe ? `${styles.anchor} ${styles.own}` : styles.anchor} />
  )
}

/** The blank after a name may stand in the text as well. */
const beginsWithBlank = (part: TextPayloadPart | undefined) =>
  part?.type === 'text' && part.value.startsWith(' ')

function follow({ key, link, target }: SubChannelAnchor): void {
  if (target === '_blank' && link.length > 1) {
    jumpRoom(link.slice(1))
    return
  }
  const { firstChannelId, secondChannelId } = selectCurrentVisitChannelID()
  if (Number(key) === secondChannelId) {
    modalConfirm({ title: '提示', content: '你已在当前子频道', okText: '我知道了', noCancel: true })
  } else {
    // What is written in a room of another channel names rooms that aren't to be found here.
    const isHere = selectSecondChannelIdsByFid(getStore().getState(), firstChannelId).some(
      (id) => Number(id) === Number(key),
    )
    const named = Number(link.split('/')[2])
    const fid = isHere || !isChannelId(named) ? firstChannelId : named
    getSingleInstance(RouteService).jumpToChannel(fid, Number(key), URL_SOURCE.话题跳转)
  }
}
